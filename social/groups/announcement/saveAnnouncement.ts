import {
  groupSettingsQuery,
  updateGroupSettings,
  type GroupSettingsPatch,
} from '@/foundation/api/groups';
import { queryClient } from '@/foundation/query/queryClient';

export async function saveAnnouncement(
  groupID: string,
  announcement: GroupSettingsPatch['announcement'],
): Promise<void> {
  const { queryKey } = groupSettingsQuery(groupID);
  queryClient.setQueryData(queryKey, await updateGroupSettings(groupID, { announcement }));
  // Some services answer a change without the settings.
  void queryClient.invalidateQueries({ queryKey });
}
