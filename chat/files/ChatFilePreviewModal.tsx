import { Image } from 'expo-image';
import { useState } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { safeOpenUrl } from '@/foundation/links/externalLinks';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { typography } from '@/foundation/theme/tokens';
import { AppModal } from '@/foundation/ui/layers/AppModal';
import { EmptyState, LoadingState } from '@/foundation/ui/page/EmptyState';
import { Icon } from '@/foundation/ui/Icon';
import { useAppSafeAreaInsets, useModalSafeAreaTop } from '@/foundation/ui/page/safeArea';
import { Tappable } from '@/foundation/ui/Tappable';
import { useAction } from '@/foundation/ui/useAction';
import { DocumentView } from '@/platform/documents/DocumentView';
import type { DocumentFailure } from '@/platform/documents/page/protocol';
import {
  chatFilePreview,
  openChatFileWithSystemApp,
  saveChatFile,
  type ChatFilePreviewRequest,
} from './openChatFile';

const closeChatFilePreview = () => chatFilePreview.set(null);

/** Shows the file that was opened last, over every screen. Mounted once. */
export function ChatFilePreviewModal() {
  const file = useStore(chatFilePreview);
  return (
    <AppModal visible={file !== null} onRequestClose={closeChatFilePreview}>
      {file && <Preview key={file.uri} file={file} />}
    </AppModal>
  );
}

function Preview({ file }: { file: ChatFilePreviewRequest }) {
  const t = useTexts();
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const { colors, v9 } = theme;
  const top = useModalSafeAreaTop();
  const { bottom } = useAppSafeAreaInsets();
  const openElsewhere = useAction(
    () => openChatFileWithSystemApp(file.uri, file.fileName),
    'chat.fileOpenExternalFailed',
  );

  return (
    <View
      aria-modal
      style={[
        styles.page,
        { backgroundColor: colors.bgCanvas, paddingTop: top, paddingBottom: bottom },
      ]}
    >
      <View style={[styles.header, common.rowDivider]}>
        <Tappable aria-label={t('common.close')} onPress={closeChatFilePreview} style={styles.icon}>
          <Icon name="close" color={colors.textPrimary} />
        </Tappable>
        <Text
          role="heading"
          numberOfLines={1}
          ellipsizeMode="middle"
          style={[common.headerTitle, styles.name]}
        >
          {file.fileName}
        </Text>
        {saveChatFile && <SaveButton file={file} save={saveChatFile} />}
        <Tappable
          aria-busy={openElsewhere.isRunning}
          disabled={openElsewhere.isRunning}
          onPress={() => void openElsewhere.run()}
          style={styles.action}
        >
          <Text numberOfLines={2} style={[styles.actionText, { color: v9.brandDeep }]}>
            {t(openElsewhere.isRunning ? 'chat.fileOpening' : 'chat.fileOpenExternal')}
          </Text>
        </Tappable>
      </View>
      {file.kind === 'image' ? (
        <Image source={file.uri} contentFit="contain" style={styles.fill} />
      ) : (
        <DocumentPreview
          file={{ ...file, kind: file.kind }}
          onOpenElsewhere={() => void openElsewhere.run()}
        />
      )}
    </View>
  );
}

interface SaveButtonProps {
  file: ChatFilePreviewRequest;
  save(uri: string, name: string): Promise<void>;
}

function SaveButton({ file, save }: SaveButtonProps) {
  const t = useTexts();
  const { colors, v9 } = useAppTheme().theme;
  const { run, isRunning } = useAction(
    () => save(file.uri, file.fileName),
    'chatFile.saveFailedRetry',
  );
  return (
    <Tappable
      aria-label={t('chatFile.save')}
      aria-busy={isRunning}
      disabled={isRunning}
      onPress={() => void run()}
      style={styles.icon}
    >
      {isRunning ? (
        <ActivityIndicator size="small" color={v9.brandDeep} />
      ) : (
        <Icon name="download-outline" color={colors.textPrimary} />
      )}
    </Tappable>
  );
}

type DocumentFile = ChatFilePreviewRequest & {
  kind: Exclude<ChatFilePreviewRequest['kind'], 'image'>;
};

const WAITS: Partial<Record<DocumentFile['kind'], PlainTextKey>> = {
  pdf: 'chat.filePdfLoading',
  docx: 'chatFile.parsingWord',
  xlsx: 'chatFile.parsingExcel',
};
const BROKEN: Record<DocumentFile['kind'], PlainTextKey> = {
  pdf: 'chat.filePdfLoadFailed',
  docx: 'chatFile.docPreviewFailed',
  xlsx: 'chatFile.sheetPreviewFailed',
  csv: 'chatFile.sheetPreviewFailed',
  text: 'chat.filePreviewUnavailable',
};
const REASONS: Partial<Record<DocumentFailure, PlainTextKey>> = {
  empty: 'chatFile.empty',
  locked: 'chatFile.locked',
};

function DocumentPreview(props: { file: DocumentFile; onOpenElsewhere(): void }) {
  const { file, onOpenElsewhere } = props;
  const t = useTexts();
  const { v9 } = useAppTheme().theme;
  const [state, setState] = useState<'loading' | 'shown' | DocumentFailure>('loading');

  if (state !== 'loading' && state !== 'shown') {
    return (
      <View style={styles.failure}>
        <EmptyState
          icon="document-outline"
          title={t(REASONS[state] ?? BROKEN[file.kind])}
          action={{ label: t('chatFile.openWithSystemApp'), onPress: onOpenElsewhere }}
        />
      </View>
    );
  }
  const wait = WAITS[file.kind];
  return (
    <View style={styles.fill}>
      <DocumentView
        kind={file.kind}
        uri={file.uri}
        texts={{
          rowsLeftOut: t('chatFile.rowsLeftOut'),
          columnsLeftOut: t('chatFile.columnsLeftOut'),
          sheetsLeftOut: t('chatFile.sheetsLeftOut'),
          showAll: t('chatFile.showAll'),
        }}
        onShown={() => setState('shown')}
        onFailed={setState}
        onLink={(url) => void safeOpenUrl(url)}
      />
      {state === 'loading' && (
        <View style={[styles.cover, { backgroundColor: v9.bgPage }]}>
          <LoadingState />
          {wait && <Text style={[styles.wait, { color: v9.textSub }]}>{t(wait)}</Text>}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  page: { flex: 1 },
  fill: { flex: 1 },
  header: { minHeight: 52, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 4 },
  icon: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  name: { flex: 1, textAlign: 'center', paddingHorizontal: 8 },
  action: { maxWidth: 120, minHeight: 44, justifyContent: 'center', paddingHorizontal: 12 },
  actionText: { ...typography.small, fontWeight: '600', textAlign: 'right' },
  failure: { flex: 1, justifyContent: 'center' },
  cover: { ...StyleSheet.absoluteFill, justifyContent: 'center' },
  wait: { position: 'absolute', alignSelf: 'center', top: '56%', ...typography.base },
});
