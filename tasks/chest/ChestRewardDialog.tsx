/*
 * Shows what an opened chest contained: the points, a tile for each kind of card that was won, and
 * one sentence that sums it all up. It is display only: the parent passes in the result of an
 * opening that has already happened, and takes it away again in `onClose`. `ChestRewardDialog`
 * decides whether there is anything to show, and `Rewards` lays it out.
 */
import { Image } from 'expo-image';
import { StyleSheet, Text, View } from 'react-native';
import makeupCard from '@/assets/task-center/makeup-card.svg';
import multiplierCard from '@/assets/task-center/multiplier-card.svg';
import type { ChestOpenResult } from '@/foundation/api/taskCenter/newbie';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Dialog } from '@/foundation/ui/layers/Dialog';
import { PointsCoin } from '@/foundation/ui/PointsCoin';
import { CoinBurst } from '@/tasks/parts/CoinBurst';

interface ChestRewardDialogProps {
  /**
   * Opens and closes the dialog by itself: undefined means closed, so no separate flag can
   * disagree with it.
   */
  result: ChestOpenResult | undefined;
  onClose(): void;
}

/** The rewards from the chest. */
export function ChestRewardDialog({ result, onClose }: ChestRewardDialogProps) {
  // `Rewards` is mounted only while there is a result. It therefore never has to handle undefined,
  // and its coin burst starts afresh for every result.
  return (
    <Dialog visible={!!result} onClose={onClose}>
      {result && <Rewards result={result} onClose={onClose} />}
    </Dialog>
  );
}

function Rewards({ result, onClose }: { result: ChestOpenResult; onClose(): void }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  // The points are a plain number and shown in any case; the cards come as a list that need not
  // name every kind.
  const { points, items } = result;
  // A code that is not in the list counts as 0. Should a code appear twice, the first entry
  // decides.
  const countOf = (code: string) => items.find(({ itemCode }) => itemCode === code)?.quantity ?? 0;
  const [makeup, multiplier] = [countOf('makeup_card'), countOf('multiplier_card')];
  // Each row is count, picture and label, in the order in which the tiles below take them apart;
  // `as const` keeps them typed as tuples. A row with a count of 0 draws no tile. The label
  // doubles as the key, so two rows must not share one.
  const cards = [
    [makeup, makeupCard, t('taskCenter.openChest.makeupCard')],
    [multiplier, multiplierCard, t('taskCenter.openChest.multiplierCard')],
  ] as const;
  // A card that was not won leaves `false` in its place, and the filter below removes it before
  // the parts are joined with ' + '. With 2 makeup cards and no multiplier, the sentence names the
  // points and the makeup cards. The points part has no condition, so the list is never empty.
  const detail = [
    t('taskCenter.openChest.summaryPoints', { points }),
    makeup > 0 && t('taskCenter.openChest.summaryMakeup', { count: makeup }),
    multiplier > 0 && t('taskCenter.openChest.summaryMultiplier', { count: multiplier }),
  ];
  return (
    <>
      <View style={styles.coin}>
        <PointsCoin size={84} />
        <CoinBurst />
      </View>
      <Text role="heading" style={[common.titleMd, styles.centred]}>
        {t('taskCenter.openChest.congrats')}
      </Text>
      <Text style={[common.subText, styles.centred]}>{t('taskCenter.openChest.rewardSent')}</Text>
      <View style={[styles.points, { backgroundColor: theme.v9.gold }]}>
        <Text style={[common.rowTitle, styles.label]}>
          {t('taskCenter.openChest.pointsReward')}
        </Text>
        <Text style={common.amountText}>+{points}</Text>
      </View>
      <View style={styles.cards}>
        {cards.map(
          ([count, picture, label]) =>
            count > 0 && (
              <View key={label} style={[styles.card, { backgroundColor: theme.v9.bgField }]}>
                <Image aria-hidden source={picture} style={styles.picture} />
                <Text style={[common.subText, styles.centred, { color: theme.v9.textTitle }]}>
                  {label} ×{count}
                </Text>
              </View>
            ),
        )}
      </View>
      <Text style={[common.subText, styles.centred]}>
        {t('taskCenter.openChest.summary', { detail: detail.filter(Boolean).join(' + ') })}
      </Text>
      <Button block label={t('taskCenter.openChest.done')} onPress={onClose} />
    </>
  );
}

const styles = StyleSheet.create({
  coin: { alignSelf: 'center' },
  centred: { textAlign: 'center' },
  points: {
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: 16,
    paddingVertical: 10,
    borderRadius: 14,
  },
  label: { flex: 1 },
  cards: { flexDirection: 'row', gap: 10 },
  card: { flex: 1, alignItems: 'center', gap: 6, padding: 12, borderRadius: 14 },
  picture: { width: 48, height: 60 },
});
