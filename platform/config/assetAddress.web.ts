/** Address of a picture that every phone can load, such as a new group's first one. */
export function publicPicture(name: string): string {
  return `${window.location.origin}/pictures/${name}`;
}
