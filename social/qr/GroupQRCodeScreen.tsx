import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useEngineData } from '@/foundation/chat/useEngineData';
import { useTexts } from '@/foundation/i18n/texts';
import { buildVornaGroupQrPayload } from '@/social/qr/qrPayloads';
import type { ScreenProps } from '@/foundation/navigation/routes';
import { commonStylesFor } from '@/foundation/theme/commonStyles';
import { useAppTheme } from '@/foundation/theme/theme';
import { StoreName, TYPES } from '@/platform/im/constants';
import { isGroupQrEnabled } from '@/social/groups/groupQrStatus';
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
  const { theme } = useAppTheme();
  const common = commonStylesFor(theme);
  const group = useEngineData(StoreName.GRP, 'currentGroup');
  const [isEnabled, setEnabled] = useState(true);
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
  const color = isEnabled && !isClosed ? theme.v9.textSub : theme.v9.dangerText;
  const open = isClosed ? 'searchJoinGroup.groupDisableJoin' : 'groupQr.enabledHint';
  const hint = (
    <Text style={[common.subText, styles.hint, { color }]}>
      {t(isEnabled ? open : 'groupQr.disabledHint')}
    </Text>
  );
  return <QrCardPage texts={TEXTS} card={card} hint={hint} />;
}

const styles = StyleSheet.create({ hint: { textAlign: 'center' } });
