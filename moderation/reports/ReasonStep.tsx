import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup } from '@/foundation/ui/ListRow';
import { Page } from '@/foundation/ui/page/Page';
import { SNUG_TEXT } from '@/foundation/ui/snugText';
import { Tappable } from '@/foundation/ui/Tappable';
import { Tick } from '@/foundation/ui/Tick';
import { categoryKeys, QUICK_REASONS, reasonsOf, type CategoryKey } from './reasonCatalogue';
import type { ReportDraft, ReportTarget } from './reportFlow';
import { TargetCard } from './TargetCard';

interface ReasonStepProps {
  target: ReportTarget;
  draft: ReportDraft;
  onChange: (draft: ReportDraft) => void;
  onBack: () => void;
  onNext: () => void;
}

export function ReasonStep({ target, draft, onChange, onBack, onNext }: ReasonStepProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { category, reason } = draft;
  const toggleCategory = (key: CategoryKey) =>
    onChange({ ...draft, category: key === category ? null : key, reason: null });
  return (
    <Page
      title={t('postReport.reasonTitle')}
      onBack={onBack}
      footer={<Button label={t('postReport.next')} disabled={!reason} onPress={onNext} />}
    >
      <TargetCard
        target={target}
        right={<Icon name="checkmark" size={20} color={theme.v9.brandDeep} />}
      />
      <View style={styles.chips}>
        {QUICK_REASONS.map(({ category: opened, ...quick }) => {
          const isOn = reason?.key === quick.key;
          return (
            <Tappable
              key={quick.key}
              aria-pressed={isOn}
              onPress={() => onChange({ ...draft, category: opened, reason: quick })}
              style={[
                styles.chip,
                { backgroundColor: isOn ? theme.v9.brandSoft : theme.v9.bgCard },
              ]}
            >
              <Text
                {...SNUG_TEXT}
                style={[
                  common.pillTabText,
                  { color: isOn ? theme.v9.brandDeep : theme.v9.textTitle },
                ]}
              >
                {t(`postReport.reasons.${quick.key}`)}
              </Text>
            </Tappable>
          );
        })}
      </View>
      <Text role="heading" style={common.sectionTitle}>
        {t('postReport.allReasons')}
      </Text>
      <ListGroup>
        {categoryKeys.map((key) => (
          <Category
            key={key}
            category={key}
            isOpen={key === category}
            chosen={reason?.key}
            onPress={() => toggleCategory(key)}
            onChoose={(chosen) => onChange({ ...draft, reason: chosen })}
          />
        ))}
      </ListGroup>
    </Page>
  );
}

interface CategoryProps {
  category: CategoryKey;
  isOpen: boolean;
  chosen?: string;
  onPress: () => void;
  onChoose: (reason: ReturnType<typeof reasonsOf>[number]) => void;
}

function Category({ category, isOpen, chosen, onPress, onChoose }: CategoryProps) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  return (
    <>
      <Tappable
        feedback="highlight"
        aria-expanded={isOpen}
        onPress={onPress}
        style={styles.category}
      >
        <View style={styles.texts}>
          <Text style={common.rowTitle}>{t(`postReport.categories.${category}`)}</Text>
          <Text style={common.subText}>{t(`postReport.summaries.${category}`)}</Text>
        </View>
        <Icon name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={theme.v9.textSub} />
      </Tappable>
      {isOpen && (
        <View role="radiogroup" style={{ backgroundColor: theme.v9.bgField }}>
          {reasonsOf(category).map((reason) => (
            <Tappable
              key={reason.key}
              role="radio"
              aria-checked={reason.key === chosen}
              feedback="highlight"
              onPress={() => onChoose(reason)}
              style={styles.reason}
            >
              <Text style={[common.bodyText, styles.texts]}>
                {t(`postReport.reasons.${reason.key}`)}
              </Text>
              <Tick isOn={reason.key === chosen} />
            </Tappable>
          ))}
        </View>
      )}
    </>
  );
}

const row = { flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: 16 } as const;

const styles = StyleSheet.create({
  chips: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: { minHeight: 44, justifyContent: 'center', paddingHorizontal: 14, borderRadius: 22 },
  category: { ...row, minHeight: 64, paddingVertical: 12 },
  reason: { ...row, minHeight: 48, paddingVertical: 8 },
  texts: { flex: 1, gap: 2 },
});
