import { createContext, use, useEffect, useState, type PropsWithChildren } from 'react';
import { StyleSheet, useWindowDimensions } from 'react-native';
import { useStore } from '@/foundation/flow/store';
import { t } from '@/foundation/i18n/texts';
import { useAppTheme } from '@/foundation/theme/theme';
import { useEnterKey } from '@/platform/device/enterKey';
import { showSystemAlert } from '@/platform/device/systemAlert';
import { createAlertDesk, runSafely } from './alertDesk';
import type { ThemedAlertRequest } from './alertQueue';
import { alertCardWidth, placeAlertButtons, type PlacedButton } from './alertLayout';
import { Dialog } from '@/foundation/ui/layers/Dialog';
import { ThemedAlertModalBody } from './ThemedAlertModalBody';

type ShowAlert = (request: ThemedAlertRequest) => void;

let emitter: ShowAlert | null = null;

export function registerThemedAlertEmitter(receiver: ShowAlert | null): void {
  emitter = receiver;
}

/** Shows a message that waits for an answer, from any code, with or without a screen. */
export function showThemedAlert(request: ThemedAlertRequest): void {
  if (emitter) return emitter(request);
  // The system's own dialog can't be corrected once it is open.
  if (request.replaces) return;
  showSystemAlert(request.title ?? '', request.message ?? '', request.buttons);
}

const isPrimary = ({ look }: PlacedButton) => look === 'primary';

const AlertContext = createContext<ShowAlert | null>(null);

export function useThemedAlert(): ShowAlert {
  const show = use(AlertContext);
  if (!show) throw new Error('useThemedAlert must be used within ThemedAlertProvider');
  return show;
}

/** Shows the alerts of the whole app, one at a time. Mounted once, around the screens. */
export function ThemedAlertProvider({ children }: PropsWithChildren) {
  const [desk] = useState(() => createAlertDesk(() => t('common.confirm')));
  const { colors, radius } = useAppTheme().theme;
  const { width } = useWindowDimensions();
  const current = useStore(desk.state, (state) => state.current);

  useEnterKey(() => {
    const main = current && placeAlertButtons(current.buttons).find(isPrimary);
    if (main) desk.close(current, main.button.onPress);
  });

  useEffect(() => {
    registerThemedAlertEmitter(desk.show);
    return () => registerThemedAlertEmitter(null);
  }, [desk]);

  return (
    <AlertContext value={desk.show}>
      {children}
      <Dialog
        visible={current !== null}
        role="alert"
        hidesPage={current?.hidesPage}
        onClose={() => current && desk.leave(current)}
        style={[
          styles.card,
          {
            width: alertCardWidth(width),
            backgroundColor: colors.bgCanvas,
            borderColor: colors.borderInteractive,
            borderRadius: radius.xl,
          },
        ]}
      >
        {current && (
          <ThemedAlertModalBody
            alert={current}
            onPress={(button) => desk.close(current, button.onPress)}
            onDetailAction={() => void runSafely(current.detailAction?.onPress)}
          />
        )}
      </Dialog>
    </AlertContext>
  );
}

const styles = StyleSheet.create({
  card: { maxHeight: '85%', gap: 0, borderWidth: StyleSheet.hairlineWidth },
});
