import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ACCOUNT_SUPPORT_EMAIL } from '@/foundation/config/appConfig';
import { useTexts } from '@/foundation/i18n/texts';
import { copySupportAddress, openSupportMail } from '@/foundation/links/supportMail';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { theme } from '@/foundation/theme/theme';
import { Button } from '@/foundation/ui/Button';
import { Chevron } from '@/foundation/ui/Chevron';
import { ListGroup, ListRow } from '@/foundation/ui/ListRow';
import { AppealPage } from '@/moderation/parts/AppealPage';

const common = commonStylesFor(theme);
const ANSWERED = ['report', 'appeal'] as const;

/** Frequent questions with their answers, and the way to contact support. */
export function CustomerServiceScreen() {
  const t = useTexts();
  const navigation = useNavigation();
  const [open, setOpen] = useState<(typeof ANSWERED)[number]>();
  return (
    <AppealPage title={t('support.title')}>
      <View style={[common.card, common.sectionGap]}>
        <Text style={common.bodyText}>{t('support.intro')}</Text>
        <Text selectable style={common.rowTitleMedium}>
          {ACCOUNT_SUPPORT_EMAIL}
        </Text>
        <Button
          icon="mail-outline"
          label={t('support.write')}
          onPress={() => void openSupportMail('support.mailSubject')}
        />
        <Button kind="tonal" label={t('support.copy')} onPress={copySupportAddress} />
      </View>
      <Text style={common.fieldLabel}>{t('support.topics')}</Text>
      <ListGroup>
        {ANSWERED.map((topic) => (
          <View key={topic}>
            <ListRow
              title={t(`support.${topic}`)}
              right={<Chevron to={open === topic ? 'up' : 'down'} />}
              onPress={() => setOpen(open === topic ? undefined : topic)}
            />
            {open === topic && (
              <Text style={[common.bodyText, styles.answer]}>{t(`support.${topic}Answer`)}</Text>
            )}
          </View>
        ))}
        <ListRow
          title={t('support.restricted')}
          chevron
          onPress={() => navigation.navigate('ReportRestricted')}
        />
      </ListGroup>
    </AppealPage>
  );
}

const styles = StyleSheet.create({ answer: { paddingHorizontal: 16, paddingBottom: 16 } });
