/*
 * Lets the user switch the app lock on and off, set or remove the PIN, and choose how long the app
 * may stay in the background before it locks. What it shows comes from the app lock store, and
 * each tap calls a store action, whose result comes back as a new render. The screen itself keeps
 * only whether the PIN form is open. While that form is open, it takes the place of the rows for
 * changing and removing the PIN.
 */
import { useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { Page } from '@/components/Page';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { SwitchRow } from '@/components/SwitchRow';
import { SESSION_TIMEOUT_OPTIONS_MS, useAppLockStore } from '@/domain/appLock/appLockStore';
import { biometricLabel } from '@/domain/appLock/biometricUnlock';
import { dialogs } from '@/platform/dialogs';
import { Colors, IconSize, Layout, Space, Type } from '@/theme';
import { PinForm } from './PinForm';

/**
 * Zero and less become 'Immediately'. Below a minute the label counts seconds, so 30_000 gives '30
 * sec'; from 60_000 on it counts minutes, so 300_000 gives '5 min'. Both are rounded: 90_000 reads
 * '2 min', not one and a half.
 */
export function timeoutLabel(ms: number): string {
  if (ms <= 0) return 'Immediately';
  return ms < 60_000 ? `${Math.round(ms / 1000)} sec` : `${Math.round(ms / 60_000)} min`;
}

/** If the device can't store a change, the old setting holds, and the screen goes on showing it. */
const unlessItFails = (change: Promise<unknown>) => void change.catch(() => undefined);

export function SecuritySettingsScreen() {
  const lock = useAppLockStore();
  const [isFormOpen, setFormOpen] = useState(false);
  // Taken out of the store's value so that the effect below depends on this function alone. With
  // `lock` as the dependency, it would run again after each change of the store.
  const { refreshCapability } = lock;
  useEffect(() => {
    void refreshCapability();
  }, [refreshCapability]);
  const biometrics = biometricLabel(lock.biometricKind);

  const switchLock = (on: boolean) => {
    // The lock needs a PIN, so without one this only opens the form and leaves the store as it is.
    // The switch shows `lock.enabled` and therefore stays off until the store says otherwise.
    // Switching off never needs the form.
    if (on && !lock.pinSet) setFormOpen(true);
    else unlessItFails(lock.setEnabled(on));
  };
  // Nothing is removed until the second button is pressed, because the call to the store sits in
  // that button's `onPress`.
  const askToRemovePin = () =>
    dialogs.alert('Remove PIN?', 'This turns off the app lock and removes your PIN.', [
      { text: 'Cancel', style: 'cancel' },
      { text: 'Remove', style: 'destructive', onPress: () => unlessItFails(lock.removePin()) },
    ]);

  return (
    <Page>
      <RowGroup>
        <View style={styles.lock}>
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
      </RowGroup>
      {isFormOpen ? (
        <RowGroup>
          <PinForm onClose={() => setFormOpen(false)} />
        </RowGroup>
      ) : (
        lock.pinSet && (
          <RowGroup>
            <Row label="Change PIN" onPress={() => setFormOpen(true)} />
            <Row label="Remove PIN" destructive onPress={askToRemovePin} />
          </RowGroup>
        )
      )}
      <RowGroup title="Auto-lock after">
        {SESSION_TIMEOUT_OPTIONS_MS.map((timeoutMs) => (
          <Choice
            key={timeoutMs}
            label={timeoutLabel(timeoutMs)}
            isChosen={timeoutMs === lock.sessionTimeoutMs}
            onPress={() => unlessItFails(lock.setSessionTimeoutMs(timeoutMs))}
          />
        ))}
      </RowGroup>
      <Text style={styles.footnote}>
        When enabled, Tavolex locks on launch and after it has been in the background for the selected time.
        {!lock.biometricEnrolled && ` Enable ${biometrics} in your device settings to unlock without a PIN.`}
      </Text>
    </Page>
  );
}

/**
 * One line of the timeout list. It holds no state: the tick and the checked state for screen
 * readers both come from `isChosen`, so they move only when the store has taken the new time.
 */
const Choice = ({ label, isChosen, onPress }: { label: string; isChosen: boolean; onPress: () => void }) => (
  <Pressable
    accessibilityRole="radio"
    accessibilityLabel={label}
    aria-checked={isChosen}
    onPress={onPress}
    style={({ pressed }) => [styles.choice, pressed && styles.pressed]}
  >
    <Text style={[Type.bodyMd, styles.fill, { color: Colors.textPrimary }]}>{label}</Text>
    {isChosen && <Icon name="checkmark" size={IconSize.sm} color={Colors.primary} />}
  </Pressable>
);

const styles = StyleSheet.create({
  lock: { flexDirection: 'row', alignItems: 'center', gap: Space[4], paddingVertical: Space[2] },
  fill: { flex: 1 },
  choice: { flexDirection: 'row', alignItems: 'center', minHeight: Layout.minTapTarget },
  pressed: { opacity: 0.6 },
  footnote: { ...Type.label, fontWeight: '400', lineHeight: 19, color: Colors.textSecondary },
});
