/*
 * Answers for the listed users when given a request, and for the logged-in user without one; the
 * overloads tie each call to its shape of answer.
 */
import type { Answer } from '@/platform/im/client/chat.types';
import type { UserService } from '@/platform/im/engine/engine.types';
import { requireSession, type EngineContext } from '@/platform/im/engine/engineContext';
import type { UserProfile } from '@/platform/im/models/people';

export function createUserService(context: EngineContext): UserService {
  function getUserProfile(): Promise<Answer<{ userProfile: UserProfile }>>;
  function getUserProfile(request: {
    userIDList: readonly string[];
  }): Promise<Answer<UserProfile[]>>;
  async function getUserProfile(request?: { userIDList: readonly string[] }) {
    const { chat } = requireSession(context);
    if (request) return chat.getUserProfile(request);
    const { code, data } = await chat.getMyProfile();
    // The own profile is wrapped to fit the first overload, while a list passes through unchanged.
    return { code, data: { userProfile: data } };
  }
  return { getUserProfile };
}
