import { withIMAction } from '@/foundation/chat/chatClient';
import { pickJoinedOfficialGroupId } from './newbieRules';

/** The community's group that this person is in; undefined too when the chat service doesn't say. */
export async function findJoinedOfficialGroup(
  candidates: readonly string[],
): Promise<string | undefined> {
  if (candidates.length === 0) return undefined;
  try {
    const { data } = await withIMAction({
      actionName: 'get-group-list',
      run: (chat) => chat.getGroupList(),
    });
    const joined = data.groupList.map(({ groupID }) => groupID);
    return pickJoinedOfficialGroupId(candidates, joined);
  } catch (error) {
    console.warn('[tasks] joined groups not known', error);
    return undefined;
  }
}
