import type { RouteName } from './routes';

let built: ReadonlySet<RouteName> = new Set();

/** The navigator says which routes have a screen. */
export function setBuiltPages(routes: Iterable<RouteName>): void {
  built = new Set(routes);
}

/** Entries show only for pages that can be opened. */
export const isPageBuilt = (route: RouteName): boolean => built.has(route);
