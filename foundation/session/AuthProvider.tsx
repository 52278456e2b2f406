import { createContext, use, useEffect, type PropsWithChildren } from 'react';
import { once } from '@/foundation/flow/once';
import { useStore } from '@/foundation/flow/store';
import {
  restoreSession,
  sessionStore,
  setAuth,
  setSelectedWalletAddress,
  type SessionState,
} from './sessionStore';

interface Auth extends SessionState {
  setAuth: typeof setAuth;
  setSelectedWalletAddress: typeof setSelectedWalletAddress;
}

const AuthContext = createContext<Auth | null>(null);

const restore = once(restoreSession);

export function AuthProvider({ children }: PropsWithChildren) {
  const state = useStore(sessionStore);
  useEffect(() => void restore(), []);
  return (
    <AuthContext value={{ ...state, setAuth, setSelectedWalletAddress }}>{children}</AuthContext>
  );
}

/** The signed-in session for screens. */
export function useAuth(): Auth {
  const auth = use(AuthContext);
  if (!auth) throw new Error('useAuth must be used within AuthProvider');
  return auth;
}
