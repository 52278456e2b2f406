let built: ReadonlySet<string> = new Set();

/** The navigator says which routes have a screen. */
export function setBuiltPages(routes: Iterable<string>): void {
  built = new Set(routes);
}

/** Entries show only for pages that can be opened. */
export const isPageBuilt = (route: string): boolean => built.has(route);
