/** Adds a local file to a form; the phone reads its bytes while it sends. */
export async function appendFile(form: FormData, uri: string, name: string, type: string) {
  // React Native's form takes this record where a browser takes a blob.
  form.append('file', { uri, name, type } as unknown as Blob);
}
