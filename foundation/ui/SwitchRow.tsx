import { Switch } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListRow } from './ListRow';

interface SwitchRowProps {
  title: string;
  value: boolean;
  isWaiting?: boolean;
  /** Can't be changed now, such as while another switch is being saved. */
  disabled?: boolean;
  onChange(value: boolean): void;
}

export function SwitchRow({ title, value, isWaiting, disabled, onChange }: SwitchRowProps) {
  const { v9, colors } = useAppTheme().theme;
  const thumb = colors.textOnSolidPrimary;
  // The browser's switch colours its thumb by itself when it is on.
  const inBrowser = { activeThumbColor: thumb };
  return (
    <ListRow
      title={title}
      isWaiting={isWaiting}
      right={
        <Switch
          aria-label={title}
          value={value}
          disabled={isWaiting || disabled}
          onValueChange={onChange}
          trackColor={{ true: v9.brand, false: v9.textSub }}
          thumbColor={thumb}
          {...inBrowser}
        />
      }
    />
  );
}
