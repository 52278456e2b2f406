import { LegendList } from '@legendapp/list/react-native';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { Icon } from '@/foundation/ui/Icon';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { UserRow } from '@/foundation/ui/people/UserRow';
import type { LiveUser } from '@/platform/liveRooms/records';
import { useLiveAudienceState } from '@/live/seated/stores/audienceState';
import { useLoginState } from '@/live/seated/stores/loginState';
import { liveUserName } from '@/live/seated/panels/liveUserName';
import { UserInfoPanel } from './UserInfoPanel';

export interface LiveAudienceListProps {
  visible: boolean;
  liveID: string;
  /** The owner of the room, who alone can remove people. */
  ownerID?: string;
  onClose(): void;
  onBlockSuccess?(userID: string): void;
  onReportPress?(userID: string): void;
}

/** The viewers of the room; a tap on one opens their card. */
export function LiveAudienceList(props: LiveAudienceListProps) {
  const { visible, liveID, ownerID, onClose, onBlockSuccess, onReportPress } = props;
  const t = useTexts();
  const { loginUserInfo } = useLoginState();
  const [chosen, setChosen] = useState<LiveUser | null>(null);
  // The person's card closes with the list, and doesn't open with it again.
  if (!visible && chosen) setChosen(null);
  return (
    <>
      <Sheet visible={visible} isTall onClose={onClose} title={t('seated.audienceList.title')}>
        <Viewers liveID={liveID} ownID={loginUserInfo?.userID} onChoose={setChosen} />
      </Sheet>
      <UserInfoPanel
        visible={visible && chosen !== null}
        liveID={liveID}
        userInfo={chosen}
        isOwner={ownerID !== undefined && ownerID === loginUserInfo?.userID}
        onClose={() => setChosen(null)}
        onBlockSuccess={onBlockSuccess}
        onReportPress={onReportPress}
      />
    </>
  );
}

interface ViewersProps {
  liveID: string;
  ownID: string | undefined;
  onChoose(person: LiveUser): void;
}

function Viewers({ liveID, ownID, onChoose }: ViewersProps) {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const { audienceList } = useLiveAudienceState(liveID);
  return (
    <View style={styles.list}>
      <LegendList
        data={audienceList}
        keyExtractor={({ userID }) => userID}
        estimatedItemSize={62}
        recycleItems
        renderItem={({ item }) => (
          <UserRow
            user={{ userID: item.userID, name: liveUserName(item), avatar: item.avatarURL }}
            right={
              <>
                {item.tag !== '' && (
                  <Text
                    style={[styles.tag, { color: v9.brandDeep, backgroundColor: v9.brandSoft }]}
                  >
                    {item.tag}
                  </Text>
                )}
                {item.userID !== ownID && (
                  <Icon name="ellipsis-horizontal" size={20} color={v9.textSub} />
                )}
              </>
            }
            onPress={() => onChoose(item)}
          />
        )}
        ListEmptyComponent={
          <EmptyState icon="people-outline" title={t('seated.audienceList.noAudience')} />
        }
        showsVerticalScrollIndicator={false}
        style={styles.fill}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1, marginHorizontal: -16 },
  fill: { flex: 1 },
  tag: {
    ...typography.caption,
    fontWeight: '600',
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: 8,
    overflow: 'hidden',
  },
});
