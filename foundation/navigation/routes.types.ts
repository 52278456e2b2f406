/** Every route of the root stack with its parameters. */
export interface RootStackParamList {
  [route: string]: object | undefined;
  Splash: undefined;
  Login: { fromLogout?: boolean } | undefined;
  Main: object | undefined;
}
