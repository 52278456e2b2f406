import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts, type PlainTextKey } from '@/foundation/i18n/texts';
import { buildVornaGroupQrPayload } from './qrPayloadCodec';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { LoadingState } from '@/foundation/ui/page/EmptyState';
import { StoreName, TYPES } from '@/platform/im/constants';
import { isGroupQrEnabled } from '@/social/groups/groupQrStatusStore';
import { QrCardPage } from './QrCardPage';

const TEXTS = {
  title: 'groupQr.title',
  save: 'groupQr.saveToAlbum',
  saveHint: 'groupQr.saveHintAndroid',
  saved: 'groupQr.saved',
  saveFailed: 'groupQr.saveFailed',
} as const;

export function GroupQRCodeScreen({ route }: ScreenProps<'GroupQRCode'>) {
  const { groupID, name, avatar } = route.params;
  const t = useTexts();
  const common = commonStylesFor(useAppTheme().theme);
  const group = useEngineData(StoreName.GRP, 'currentGroup');
  /** Undefined until the setting is read, so that a hidden code doesn't flash up. */
  const [isEnabled, setEnabled] = useState<boolean>();
  useFocusEffect(useCallback(() => void isGroupQrEnabled(groupID).then(setEnabled), [groupID]));
  const known = group?.groupID === groupID ? group : undefined;
  const members = known?.memberCount;
  const card = {
    name: name?.trim() || groupID || '—',
    about: members === undefined ? undefined : t('groupSetting.memberCount', { count: members }),
    avatar,
    payload: buildVornaGroupQrPayload(groupID),
    fileName: `vorna-group-qr-${groupID.replace(/[^\w-]/g, '')}`,
  };
  const isClosed = known?.joinOption === TYPES.JOIN_OPTIONS_DISABLE_APPLY;
  const hint = (text: PlainTextKey) => <Text style={[common.subText, styles.hint]}>{t(text)}</Text>;
  if (isEnabled === undefined) return <QrCardPage texts={TEXTS} hint={<LoadingState />} />;
  if (!isEnabled) return <QrCardPage texts={TEXTS} hint={hint('groupQr.disabledHint')} />;
  // No code for a group that can't be joined with it.
  if (isClosed) return <QrCardPage texts={TEXTS} hint={hint('searchJoinGroup.groupDisableJoin')} />;
  return <QrCardPage texts={TEXTS} card={card} hint={hint('groupQr.enabledHint')} />;
}

const styles = StyleSheet.create({ hint: { textAlign: 'center' } });
