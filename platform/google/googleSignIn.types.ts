/** The outcome of the account chooser; failures carry one of the provider's status words as `code`. */
export interface GoogleSignIn {
  configure(webClientId: string): void;
  /** Fails with "PLAY_SERVICES_NOT_AVAILABLE" where the phone can't sign in with Google. */
  requireServices(): Promise<void>;
  chooseAccount(): Promise<{ type: 'success'; idToken: string | null } | { type: 'cancelled' }>;
  idTokenOfSignedIn(): Promise<string | null>;
}
