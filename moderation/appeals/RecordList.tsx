import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { useTexts } from '@/foundation/i18n/texts';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { theme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { ListGroup } from '@/foundation/ui/ListRow';
import { EmptyState } from '@/foundation/ui/page/EmptyState';
import { Tappable } from '@/foundation/ui/Tappable';
import { Tag } from '@/moderation/parts/Tag';
import { appealColors } from '@/moderation/parts/appealPalette';
import type { RecordRow } from './violationRecords';

const common = commonStylesFor(theme);

interface RecordListProps {
  rows: readonly RecordRow[];
  /** These stand out. */
  unread?: readonly RecordRow[];
  onOpen?(row: RecordRow): void;
}

/** Penalties and appeals, each leading to its page. */
export function RecordList({ rows, unread = [], onOpen }: RecordListProps) {
  const t = useTexts();
  const navigation = useNavigation();
  const openRecord = (row: RecordRow) => {
    const { opens } = row;
    onOpen?.(row);
    if ('eligible' in opens) navigation.navigate('PenaltyNotice', opens);
    else navigation.navigate('AppealResult', { ...opens, from: 'records' });
  };
  if (rows.length === 0) {
    return (
      <View style={common.card}>
        <EmptyState icon="shield-checkmark-outline" title={t('appeal.records.empty')} />
      </View>
    );
  }
  return (
    <ListGroup>
      {rows.map((row) => (
        <Tappable
          key={row.key}
          feedback="highlight"
          onPress={() => openRecord(row)}
          style={[styles.row, unread.includes(row) && styles.unread]}
        >
          <View style={[styles.icon, { backgroundColor: appealColors[row.iconTone].ground }]}>
            <Icon name={row.icon} size={20} color={appealColors[row.iconTone].words} />
          </View>
          <View style={styles.texts}>
            <View style={styles.title}>
              <Text style={[common.rowTitleMedium, styles.name]}>{row.title}</Text>
              <Tag tone={row.tagTone} text={row.tag} />
              {unread.includes(row) && <Tag tone="red" text={t('noticeCenter.unread')} />}
            </View>
            <Text style={common.rowValue}>{row.description}</Text>
            <Text style={common.subText}>{row.meta}</Text>
          </View>
        </Tappable>
      ))}
    </ListGroup>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingVertical: 14 },
  unread: { backgroundColor: theme.v9.pinRow },
  icon: { width: 36, height: 36, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 2 },
  title: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  name: { flexShrink: 1 },
});
