import { Text, View } from 'react-native';
import { hasAssistantModel } from '@/foundation/config/appConfig';
import { useTexts } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { AssistantAvatar } from '@/foundation/ui/people/AssistantAvatar';
import { Tappable } from '@/foundation/ui/Tappable';
import { navigateToAiAssistant } from '@/chat/core/navigateToAiAssistant';
import { rowStyles } from './rowStyles';

export function AiAssistantEntryRow() {
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  return (
    <Tappable
      aria-label={t('aiAssistant.title')}
      feedback="highlight"
      onPress={() => navigateToAiAssistant()}
      style={[rowStyles.row, { backgroundColor: v9.bgCard }]}
    >
      <AssistantAvatar size={50} />
      <View style={[rowStyles.texts, { borderBottomColor: v9.dividerSoft }]}>
        <View style={rowStyles.line}>
          <Text style={[rowStyles.name, { color: v9.textTitle }]}>{t('aiAssistant.title')}</Text>
          <Text style={[rowStyles.tag, { color: v9.brandDeep, backgroundColor: v9.brandSoft }]}>
            AI
          </Text>
        </View>
        <View style={rowStyles.line}>
          <Text numberOfLines={1} style={[rowStyles.about, { color: v9.textSub }]}>
            {t(hasAssistantModel() ? 'aiAssistant.entrySubtitle' : 'aiAssistant.helpEntry')}
          </Text>
        </View>
      </View>
    </Tappable>
  );
}
