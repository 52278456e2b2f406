import { useQuery } from '@tanstack/react-query';
import { Image } from 'expo-image';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import makeupCard from '@/assets/task-center/makeup-card.svg';
import multiplierCard from '@/assets/task-center/multiplier-card.svg';
import { confirmedChange } from '@/foundation/api/confirmedChange';
import {
  getTaskCenterLatestMakeupDate,
  getTaskCenterMultiplier,
  postTaskCenterMakeup,
  setTaskCenterMultiplier,
} from '@/foundation/api/taskCenter/checkin';
import {
  taskCenterInventoryQuery,
  type TaskCenterInventory,
} from '@/foundation/api/taskCenter/inventory';
import { refreshTaskCenter } from '@/foundation/api/taskCenter/taskCalls';
import { t as say, useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { whileOnPage } from '@/foundation/navigation/whileOnPage';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Sheet } from '@/foundation/ui/layers/Sheet';
import { Loaded } from '@/foundation/ui/page/Loaded';
import { showToast } from '@/foundation/ui/toasts/toasts';
import { useAction } from '@/foundation/ui/useAction';
import { TaskCenterActionModal } from '@/tasks/parts/TaskCenterActionModal';

const inventoryQuantity = (inventory: TaskCenterInventory | undefined, code: string) =>
  inventory?.items.find(({ itemCode }) => itemCode === code)?.quantity ?? 0;
const showInfoToast = (text: string) => showToast({ type: 'info', text1: text });

type Question = { card: 'makeup'; date: string } | { card: 'multiplier' };

async function prepareMakeup(): Promise<Question | undefined> {
  const date = await getTaskCenterLatestMakeupDate();
  if (date) return { card: 'makeup', date };
  showInfoToast(say('taskCenter.checkin.makeupNoCandidate'));
  return undefined;
}

async function prepareMultiplier(): Promise<Question | undefined> {
  const { enabled, multiplier } = await getTaskCenterMultiplier();
  if (!enabled) return { card: 'multiplier' };
  showInfoToast(say('taskCenter.checkin.multiplierOn', { multiplier }));
  return undefined;
}

async function spendCard(question: Question): Promise<Question['card']> {
  if (question.card === 'makeup') {
    const { date } = question;
    await confirmedChange(
      () => postTaskCenterMakeup(date).then(() => true),
      async () => (await getTaskCenterLatestMakeupDate()) !== date || undefined,
    );
    showToast({ type: 'success', text1: say('taskCenter.checkin.makeupSuccess') });
  } else {
    const { multiplier } = await confirmedChange(
      () => setTaskCenterMultiplier(true),
      async () => {
        const now = await getTaskCenterMultiplier();
        return now.enabled ? now : undefined;
      },
    );
    const text1 = say('taskCenter.checkin.multiplierOn', { multiplier });
    showToast({ type: 'success', text1 });
  }
  return question.card;
}

interface TaskInventorySheetProps {
  visible: boolean;
  onClose(): void;
}

/** The user's cards, and the way to use them. */
export function TaskInventorySheet({ visible, onClose }: TaskInventorySheetProps) {
  const t = useTexts();
  const inventory = useQuery({ ...taskCenterInventoryQuery(), enabled: visible });
  const [question, setQuestion] = useState<Question>();
  const makeup = useAction(prepareMakeup, 'assets.loadFailed');
  const multiplier = useAction(prepareMultiplier, 'assets.loadFailed');
  const using = useAction(spendCard, 'assets.loadFailed');

  const askToSpend = async (prepare: typeof makeup, code: string, missing: PlainTextKey) => {
    if (inventoryQuantity(inventory.data, code) === 0) return showInfoToast(t(missing));
    const isThere = whileOnPage();
    const next = await prepare.run();
    if (isThere()) setQuestion(next);
  };
  const confirm = async () => {
    const used = question && (await using.run(question));
    if (!used) return;
    setQuestion(undefined);
    if (used === 'makeup') onClose();
    await refreshTaskCenter();
  };
  return (
    <>
      <Sheet
        visible={visible}
        onClose={onClose}
        title={t('taskCenter.inventory.title')}
        footer={<Button block kind="tonal" label={t('common.cancel')} onPress={onClose} />}
      >
        <Loaded query={inventory} failed="assets.loadFailed">
          {(held) => (
            <View style={styles.cards}>
              <Card
                picture={makeupCard}
                name={t('taskCenter.inventory.makeup')}
                count={inventoryQuantity(held, 'makeup_card')}
                isRunning={makeup.isRunning}
                onUse={() =>
                  void askToSpend(makeup, 'makeup_card', 'taskCenter.checkin.makeupNoCard')
                }
              />
              <Card
                picture={multiplierCard}
                name={t('taskCenter.inventory.multiplier')}
                count={inventoryQuantity(held, 'multiplier_card')}
                isRunning={multiplier.isRunning}
                onUse={() =>
                  void askToSpend(
                    multiplier,
                    'multiplier_card',
                    'taskCenter.inventory.noMultiplierCard',
                  )
                }
              />
            </View>
          )}
        </Loaded>
      </Sheet>
      <SpendCardModal
        question={question}
        isRunning={using.isRunning}
        onConfirm={() => void confirm()}
        onClose={() => setQuestion(undefined)}
      />
    </>
  );
}

interface ConfirmationProps {
  question: Question | undefined;
  isRunning: boolean;
  onConfirm(): void;
  onClose(): void;
}

function SpendCardModal({ question, isRunning, onConfirm, onClose }: ConfirmationProps) {
  const t = useTexts();
  const isMakeup = question?.card === 'makeup';
  return (
    <TaskCenterActionModal
      visible={!!question}
      iconNode={<Image source={isMakeup ? makeupCard : multiplierCard} style={styles.large} />}
      title={t(
        isMakeup
          ? 'taskCenter.inventory.confirmMakeupTitle'
          : 'taskCenter.inventory.confirmMultiplierTitle',
      )}
      subtitle={
        isMakeup
          ? t('taskCenter.checkin.makeupConfirmMessage', { date: question.date })
          : t('taskCenter.inventory.confirmMultiplierSub')
      }
      primary={{
        label: t(
          isMakeup
            ? 'taskCenter.inventory.confirmMakeup'
            : 'taskCenter.inventory.confirmMultiplier',
        ),
        onPress: onConfirm,
      }}
      secondary={{ label: t('common.cancel'), onPress: onClose }}
      loading={isRunning}
      onClose={onClose}
    />
  );
}

interface CardProps {
  picture: number;
  name: string;
  count: number;
  isRunning: boolean;
  onUse(): void;
}

function Card({ picture, name, count, isRunning, onUse }: CardProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <View style={[styles.card, { backgroundColor: theme.v9.bgPage }]}>
      <Image aria-hidden source={picture} style={[styles.picture, count === 0 && styles.none]} />
      <Text style={[common.rowTitleMedium, styles.centred]}>{name}</Text>
      <Text style={common.subText}>{t('taskCenter.inventory.qty', { count })}</Text>
      <Button
        block
        kind="tonal"
        label={t('taskCenter.inventory.use')}
        loading={isRunning}
        onPress={onUse}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  cards: { flexDirection: 'row', gap: 12 },
  card: { flex: 1, alignItems: 'center', gap: 6, padding: 14, borderRadius: 16 },
  picture: { width: 66, height: 84 },
  none: { opacity: 0.4 },
  large: { width: 88, height: 112 },
  centred: { textAlign: 'center' },
});
