import { Switch } from 'react-native';
import { useAppTheme } from '@/foundation/theme/theme';
import { ListRow } from '@/foundation/ui/ListRow';

interface SwitchRowProps {
  title: string;
  value: boolean;
  onChange(value: boolean): void;
}

export function SwitchRow({ title, value, onChange }: SwitchRowProps) {
  const { v9 } = useAppTheme().theme;
  return (
    <ListRow
      title={title}
      right={
        <Switch
          aria-label={title}
          value={value}
          onValueChange={onChange}
          trackColor={{ true: v9.brand, false: v9.divider }}
          thumbColor="#FFFFFF"
        />
      }
    />
  );
}
