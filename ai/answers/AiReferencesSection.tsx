/*
 * Lists the sources below an answer, each as a link with its title and the host of its address. A
 * tap hands the address to safeOpenUrl, restricted to web pages.
 */
import { Text, View } from 'react-native';
import type { ChatApiReference } from '@/foundation/api/assistant/answers';
import { useTexts } from '@/foundation/i18n/texts';
import { safeOpenUrl } from '@/foundation/links/externalLinks';
import { useAppTheme } from '@/foundation/theme/theme';
import { Icon } from '@/foundation/ui/Icon';
import { Tappable } from '@/foundation/ui/Tappable';
import { aiStylesFor } from './aiStyles';

/**
 * Leaves out a user name before '@' and stops at a port, path, query or hash. Text that doesn't
 * start as an http or https address is returned whole.
 */
const hostOf = (url: string) => /^https?:\/\/(?:[^/?#]*@)?([^/?#:]+)/i.exec(url)?.[1] ?? url;

/** The sources of an answer. They come from the service, so only web pages can be opened. */
export function AiReferencesSection({ references }: { references: readonly ChatApiReference[] }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const styles = aiStylesFor(theme);
  // Without sources the title and the line above it are left out too. The hooks stand before this
  // return because React needs them called in the same order in every render.
  if (references.length === 0) return null;
  return (
    <View style={styles.sources}>
      <Text role="heading" style={styles.sourcesTitle}>
        {t('aiAssistant.referencesTitle')}
      </Text>
      {references.map(({ title, url }, at) => (
        <Tappable
          key={at}
          role="link"
          aria-label={title}
          onPress={() => void safeOpenUrl(url, { webPagesOnly: true })}
          style={styles.source}
        >
          <Icon name="open-outline" size={18} color={theme.v9.brandDeep} />
          <View style={styles.sourceTexts}>
            <Text numberOfLines={2} style={styles.sourceTitle}>
              {title}
            </Text>
            <Text numberOfLines={1} style={styles.sourceHost}>
              {hostOf(url)}
            </Text>
          </View>
        </Tappable>
      ))}
    </View>
  );
}
