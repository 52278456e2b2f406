import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useAppTheme, type AppTheme } from '@/foundation/theme/theme';
import { alertForm, alertMessageHeight, placeAlertButtons, type ButtonLook } from './alertLayout';
import type { ThemedAlert, ThemedAlertButton } from './alertQueue';
import { Tappable } from '@/foundation/ui/Tappable';

interface ThemedAlertContentProps {
  alert: ThemedAlert;
  onPress: (button: ThemedAlertButton) => void;
  onDetailAction: () => void;
}

/** The text and buttons of an alert, laid out by their length and number. */
export function ThemedAlertModalBody(props: ThemedAlertContentProps) {
  const { theme } = useAppTheme();
  const form = alertForm(props.alert);
  if (form === 'standard') return <StandardAlert {...props} theme={theme} />;
  return <CompactAlert {...props} theme={theme} form={form} />;
}

interface CompactAlertProps {
  alert: ThemedAlert;
  theme: AppTheme;
  form: 'inline' | 'stacked';
  onPress: (button: ThemedAlertButton) => void;
}

function CompactAlert({ alert, theme, form, onPress }: CompactAlertProps) {
  const [button] = alert.buttons;
  const isStacked = form === 'stacked';
  const isDestructive = button?.style === 'destructive';
  return (
    <View style={isStacked ? styles.stacked : styles.inline}>
      <Text
        selectable
        style={[
          styles.compactMessage,
          { color: theme.colors.textPrimary, fontSize: theme.fontSize.md },
          isStacked ? styles.centred : styles.inlineMessage,
        ]}
      >
        {alert.message}
      </Text>
      {button && (
        <AlertButton
          theme={theme}
          button={button}
          look={isDestructive ? 'destructive' : 'primary'}
          onPress={onPress}
          style={[
            isStacked ? styles.stackedButton : styles.inlineButton,
            isStacked && !isDestructive && { backgroundColor: theme.colors.tabActiveText },
          ]}
        />
      )}
    </View>
  );
}

type StandardAlertProps = ThemedAlertContentProps & { theme: AppTheme };

function StandardAlert({ alert, theme, onPress, onDetailAction }: StandardAlertProps) {
  const { height } = useWindowDimensions();
  const { colors, fontSize } = theme;
  const alignment = alert.contentAlign === 'center' && styles.centred;
  const isDetailBelow = alert.detailPosition === 'belowActions';
  const hasMessage = alert.message.trim() !== '';
  const placed = placeAlertButtons(alert.buttons);
  return (
    <>
      {alert.title ? (
        <Text
          role="heading"
          style={[
            styles.title,
            { color: colors.textPrimary, fontSize: fontSize.lg, marginBottom: hasMessage ? 8 : 20 },
            alignment,
          ]}
        >
          {alert.title}
        </Text>
      ) : null}
      {hasMessage && (
        <ScrollView
          bounces={false}
          overScrollMode="never"
          showsVerticalScrollIndicator={false}
          style={[styles.messageArea, { maxHeight: alertMessageHeight(height) }]}
        >
          <Text
            selectable
            style={[
              styles.message,
              { color: colors.textSecondary, fontSize: fontSize.md },
              alignment,
            ]}
          >
            {alert.message}
          </Text>
        </ScrollView>
      )}
      {!isDetailBelow && <AlertDetail alert={alert} theme={theme} style={styles.detailAbove} />}
      <View style={ACTIONS_STYLE[Math.min(placed.length, 3)]}>
        {placed.map(({ button, look }, index) => (
          <AlertButton
            key={index}
            theme={theme}
            button={button}
            look={look}
            onPress={onPress}
            style={BUTTON_STYLE[Math.min(placed.length, 3)]}
          />
        ))}
      </View>
      {isDetailBelow && (
        <>
          <AlertDetail alert={alert} theme={theme} style={styles.detailBelow} />
          {alert.detailAction?.text ? (
            <AlertButton
              theme={theme}
              button={{ text: alert.detailAction.text }}
              look="ghost"
              onPress={onDetailAction}
              style={styles.detailAction}
            />
          ) : null}
        </>
      )}
    </>
  );
}

interface AlertDetailProps {
  alert: ThemedAlert;
  theme: AppTheme;
  style: object;
}

function AlertDetail({ alert, theme: { colors, fontSize, radius }, style }: AlertDetailProps) {
  const detail = alert.detail?.trim();
  const label = alert.detailLabel?.trim();
  if (!detail) return null;
  return (
    <View
      style={[
        styles.detail,
        {
          backgroundColor: colors.bgSubtlePrimary,
          borderColor: colors.borderInteractive,
          borderRadius: radius.md,
        },
        style,
      ]}
    >
      {label ? (
        <Text style={{ color: colors.textSecondary, fontSize: fontSize.sm }}>{label}</Text>
      ) : null}
      <Text
        selectable
        style={[styles.detailText, { color: colors.textPrimary, fontSize: fontSize.md }]}
      >
        {detail}
      </Text>
    </View>
  );
}

interface AlertButtonProps {
  theme: AppTheme;
  button: ThemedAlertButton;
  look: ButtonLook;
  onPress: (button: ThemedAlertButton) => void;
  style?: object;
}

function AlertButton({ theme, button, look, onPress, style }: AlertButtonProps) {
  const { box, text } = looksFor(theme)[look];
  return (
    <Tappable
      onPress={() => onPress(button)}
      style={[styles.button, { borderRadius: theme.radius.lg }, box, style]}
    >
      <Text numberOfLines={2} style={[styles.centred, { fontSize: theme.fontSize.md }, text]}>
        {button.text}
      </Text>
    </Tappable>
  );
}

function looksFor({ colors, v9 }: AppTheme) {
  const subtle = { backgroundColor: colors.bgSubtleSecondary };
  return {
    primary: {
      box: { backgroundColor: colors.bgActionPrimary },
      text: { color: colors.textOnSolidPrimary, fontWeight: '700' },
    },
    secondary: { box: subtle, text: { color: colors.textPrimary } },
    neutral: { box: subtle, text: { color: colors.textPrimary, fontWeight: '500' } },
    ghost: { box: { minHeight: 44 }, text: { color: colors.textSecondary } },
    destructive: {
      box: {
        ...subtle,
        borderWidth: StyleSheet.hairlineWidth,
        borderColor: colors.borderInteractive,
      },
      text: { color: v9.dangerText, fontWeight: '600' },
    },
  } as const satisfies Record<ButtonLook, object>;
}

const styles = StyleSheet.create({
  inline: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 16 },
  inlineMessage: { flex: 1 },
  inlineButton: { minWidth: 104, flexShrink: 0 },
  stacked: { alignItems: 'center', gap: 20, paddingTop: 4 },
  stackedButton: { minWidth: 144, minHeight: 48 },
  compactMessage: { lineHeight: 22 },
  centred: { textAlign: 'center' },
  title: { fontWeight: '700', lineHeight: 24 },
  messageArea: { flexGrow: 0, flexShrink: 1, marginBottom: 20 },
  message: { lineHeight: 24 },
  detail: {
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderWidth: StyleSheet.hairlineWidth,
  },
  detailAbove: { marginBottom: 16 },
  detailBelow: { marginTop: 16, alignSelf: 'stretch' },
  detailText: { fontWeight: '600', letterSpacing: 0.3, textAlign: 'center' },
  detailAction: { alignSelf: 'center', marginTop: 8 },
  button: { minHeight: 48, alignItems: 'center', justifyContent: 'center', paddingHorizontal: 16 },
  single: { flexDirection: 'row', justifyContent: 'flex-end' },
  singleButton: { minWidth: 88 },
  pair: { flexDirection: 'row', gap: 12 },
  pairButton: { flex: 1, minWidth: 100, paddingHorizontal: 8 },
  column: { gap: 8 },
  columnButton: { alignSelf: 'stretch' },
});

const ACTIONS_STYLE = [undefined, styles.single, styles.pair, styles.column];
const BUTTON_STYLE = [undefined, styles.singleButton, styles.pairButton, styles.columnButton];
