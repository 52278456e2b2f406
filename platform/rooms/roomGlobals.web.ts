// A browser has all that rooms need.
export {};
