import { type ReactNode, useEffect, useState } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon } from '@/components/Icon';
import { SwitchRow } from '@/components/SwitchRow';
import { SESSION_TIMEOUT_OPTIONS_MS, useAppLockStore } from '@/domain/appLock/appLockStore';
import { biometricLabel } from '@/domain/appLock/biometricUnlock';
import { dialogs } from '@/platform/dialogs';
import { Box, Colors, IconSize, Layout, Space, Type } from '@/theme';
import { PinForm } from './PinForm';

export function timeoutLabel(ms: number): string {
  if (ms <= 0) return 'Immediately';
  return ms < 60_000 ? `${Math.round(ms / 1000)} sec` : `${Math.round(ms / 60_000)} min`;
}

/** If the device can't store a change, the old setting holds, and the screen goes on showing it. */
const unlessItFails = (change: Promise<unknown>) => void change.catch(() => undefined);

export function SecuritySettingsScreen() {
  const insets = useSafeAreaInsets();
  const lock = useAppLockStore();
  const [isFormOpen, setFormOpen] = useState(false);
  const { refreshCapability } = lock;
  useEffect(() => {
    void refreshCapability();
  }, [refreshCapability]);
  const biometrics = biometricLabel(lock.biometricKind);

  const switchLock = (on: boolean) => {
    if (on && !lock.pinSet) setFormOpen(true);
    else unlessItFails(lock.setEnabled(on));
  };
  const askToRemovePin = () =>
    dialogs.alert('Remove PIN?', 'This turns off the app lock and removes your PIN.', [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Remove', style: 'destructive', onPress: () => unlessItFails(lock.removePin()) },
    ]);

  return (
    <ScrollView
      style={{ backgroundColor: Colors.backgroundAlt }}
      contentContainerStyle={[styles.content, { paddingBottom: insets.bottom + Space[8] }]}
      keyboardShouldPersistTaps="handled"
    >
      <Card>
        <View style={styles.lockRow}>
          <Icon name="lock-closed-outline" color={Colors.primary} />
          <View style={styles.fill}>
            <SwitchRow
              label="App Lock"
              hint={lock.biometricEnrolled ? `${biometrics} or PIN` : 'PIN required'}
              value={lock.enabled}
              onValueChange={switchLock}
            />
          </View>
        </View>
      </Card>

      {isFormOpen ? (
        <Card>
          <PinForm onClose={() => setFormOpen(false)} />
        </Card>
      ) : (
        lock.pinSet && (
          <Card>
            <Row label="Change PIN" onPress={() => setFormOpen(true)}>
              <Icon name="chevron-forward" size={IconSize.sm} color={Colors.textHint} />
            </Row>
            <Divider />
            <Row label="Remove PIN" color={Colors.badge.error.text} onPress={askToRemovePin} />
          </Card>
        )
      )}

      <Text accessibilityRole="header" style={styles.section}>
        Auto-lock after
      </Text>
      <Card>
        {SESSION_TIMEOUT_OPTIONS_MS.map((timeoutMs, position) => (
          <View key={timeoutMs}>
            {position > 0 && <Divider />}
            <Row
              label={timeoutLabel(timeoutMs)}
              isChosen={timeoutMs === lock.sessionTimeoutMs}
              onPress={() => unlessItFails(lock.setSessionTimeoutMs(timeoutMs))}
            />
          </View>
        ))}
      </Card>

      <Text style={styles.footnote}>
        When enabled, Tavolex locks on launch and after it has been in the background for the selected time.
        {!lock.biometricEnrolled && ` Enable ${biometrics} in your device settings to unlock without a PIN.`}
      </Text>
    </ScrollView>
  );
}

function Card({ children }: { children: ReactNode }) {
  return <View style={styles.card}>{children}</View>;
}

function Divider() {
  return <View style={{ height: Layout.divider, backgroundColor: Colors.divider }} />;
}

interface RowProps {
  label: string;
  color?: string;
  /** Given for a row of a choice: whether it is the chosen one. */
  isChosen?: boolean;
  onPress: () => void;
  children?: ReactNode;
}

function Row({ label, color, isChosen, onPress, children }: RowProps) {
  return (
    <Pressable
      accessibilityRole={isChosen === undefined ? 'button' : 'radio'}
      accessibilityLabel={label}
      aria-checked={isChosen}
      onPress={onPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <Text style={[Type.bodyMd, styles.fill, { color: color ?? Colors.textPrimary }]}>{label}</Text>
      {isChosen && <Icon name="checkmark" size={IconSize.sm} color={Colors.primary} />}
      {children}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  content: { width: '100%', maxWidth: 640, alignSelf: 'center', gap: Space[4], padding: Space[4] },
  card: { ...Box.md, paddingHorizontal: Space[4] },
  lockRow: { flexDirection: 'row', alignItems: 'center', gap: Space[4], paddingVertical: Space[2] },
  fill: { flex: 1 },
  section: { ...Type.label, marginTop: Space[2], marginBottom: -Space[2], color: Colors.textMutedStrong },
  row: { flexDirection: 'row', alignItems: 'center', minHeight: 52 },
  pressed: { opacity: 0.6 },
  footnote: { ...Type.label, fontWeight: '400', lineHeight: 19, color: Colors.textSecondary },
});
