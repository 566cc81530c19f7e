import type { ReactNode } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon, type IconName } from '@/components/Icon';
import { useOneJob } from '@/components/useOneJob';
import { Colors, IconSize, Space, Type } from '@/theme';

interface TaskProps {
  label: string;
  icon: IconName;
  disabled?: boolean;
  primary?: boolean;
  task: () => Promise<unknown>;
}

/** Shows a spinner and takes no taps until `task` has ended. */
export function TaskButton({ label, icon, disabled, primary = false, task }: TaskProps) {
  const { job, run } = useOneJob<'task'>();
  const ink = primary ? Colors.textInverse : Colors.primary;
  return (
    <Button
      label={label}
      variant={primary ? 'primary' : 'secondary'}
      leftIcon={<Icon name={icon} size={IconSize.sm} color={ink} />}
      loading={job !== null}
      disabled={disabled}
      onPress={() => void run('task', () => task().catch(() => undefined))}
      style={styles.button}
    />
  );
}

/** Buttons side by side; those that find no room move to the next line. */
export const Buttons = ({ children }: { children: ReactNode }) => (
  <View style={styles.buttons}>{children}</View>
);

export function LinkText({ children, lines }: { children: string; lines: number }) {
  return (
    <Text selectable numberOfLines={lines} style={[Type.caption, { color: Colors.textSecondary }]}>
      {children}
    </Text>
  );
}

const styles = StyleSheet.create({
  buttons: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
  button: { flexGrow: 1, paddingHorizontal: Space[2] },
});
