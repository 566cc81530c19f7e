/*
 * Shows one crew account in full: its state, its devices, its work today and the buttons that act
 * on it. Account, devices and performance are loaded separately, and each goes through `Part`,
 * which shows a spinner, the error or the content in its own place. The buttons at the end don't
 * wait for these loads; they need only the id that the list already knew. Editing and resetting
 * the password are left to the parent, the other actions are sent from here.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { FieldRow } from '@/components/FieldRow';
import type { Load } from '@/components/Load';
import { Loaded } from '@/components/Loaded';
import { RowGroup } from '@/components/RowGroup';
import { SectionTitle } from '@/components/SectionTitle';
import { StatTiles } from '@/components/StatTiles';
import { StatusRow } from '@/components/StatusRow';
import { useNow } from '@/components/useNow';
import { crewApi } from '@/domain/crew/api';
import { roleLabel } from '@/domain/crew/options';
import type { CrewDevice, CrewMember } from '@/domain/crew/types';
import { useCrewDevices, useCrewMember, useCrewPerformance } from '@/domain/crew/useCrew';
import { once } from '@/platform/secondTap';
import { serverNow } from '@/server/session/serverClock';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { contactOf, crewRelativeTime } from './crewWords';
import { useCrewAction } from './useCrewAction';

interface Props {
  /** The account as the list has it, shown until the details are loaded. */
  known: CrewMember;
  onEdit: () => void;
  onResetPassword: () => void;
}

export function CrewDetails({ known, onEdit, onResetPassword }: Props) {
  const { _id } = known;
  // One time for the whole page, so that the account's "Last Active" and the devices' last contact
  // are measured against the same moment.
  const now = useNow(60_000, serverNow);
  const member = useCrewMember(known);
  // Used where something has to be shown in any case: the heading and the printer check. The tiles
  // take the loaded account instead, so they don't show the list's older figures as if they were
  // new.
  const person = member.data ?? known;
  const devices = useCrewDevices(_id);
  const performance = useCrewPerformance(_id);

  return (
    <View style={styles.details}>
      {/* Not inside `Part`: if the details can't be loaded, this still says whose account the buttons change. */}
      <View>
        <Text style={styles.name}>{person.name}</Text>
        <Text style={styles.line}>{`${roleLabel(person.role)} • ${contactOf(person)}`}</Text>
      </View>
      <Part load={member}>
        {(account) => (
          <StatTiles
            perRow={2}
            stats={[
              { label: 'Device', value: account.isOnline ? 'Online' : 'Offline' },
              { label: 'Printer', value: account.isPrinterConnected ? 'Connected' : 'Disconnected' },
              { label: 'Last Active', value: inCapitals(crewRelativeTime(account.lastActiveAt, now)) },
              { label: 'Orders Today', value: account.todayOrdersCount },
            ]}
          />
        )}
      </Part>
      <SectionTitle>Device Monitoring</SectionTitle>
      <Part load={devices}>
        {(rows) => (
          <RowGroup>
            {rows.slice(0, 3).map((device) => (
              <DeviceRow
                key={device._id}
                device={device}
                now={now}
                // Of some printers only the account tells.
                noPrinter={person.isPrinterConnected && !rows.some(hasPrinter) ? '' : 'Not connected'}
              />
            ))}
          </RowGroup>
        )}
      </Part>
      <SectionTitle>Performance</SectionTitle>
      <Part load={performance}>
        {(work) => (
          <StatTiles
            perRow={2}
            stats={[
              { label: 'Accepted', value: work.ordersAcceptedToday },
              { label: 'Prepared', value: work.ordersPreparedToday },
              { label: 'Online Hours', value: work.onlineHoursToday },
              { label: 'Pending Prints', value: work.pendingPrintCount },
            ]}
          />
        )}
      </Part>
      <FieldRow>
        <Button variant="secondary" label="Edit" onPress={onEdit} />
        <Button variant="secondary" label="Reset Password" onPress={onResetPassword} />
      </FieldRow>
      <FieldRow>
        <ActionButton id={_id} label="Force Logout" send={crewApi.forceLogout} done="Force logout sent" />
        <ActionButton
          id={_id}
          label="Test Notification"
          send={crewApi.sendTestNotification}
          done="Test notification sent"
        />
        <ActionButton id={_id} label="Test Print" send={crewApi.testPrint} done="Test print sent" />
      </FieldRow>
    </View>
  );
}

/**
 * Spinner, error or content for one section. Because each section has its own load, one that fails
 * leaves the others readable. The spinner is for the case with neither data nor an error; data
 * that is already there stays visible during a reload.
 */
function Part<Data>({ load, children }: { load: Load<Data>; children: (data: Data) => ReactNode }) {
  // Smaller than the usual loader, which would push everything below it out of sight for a moment.
  if (load.data === undefined && !load.isError) return <ActivityIndicator color={Colors.primary} />;
  // Reached only with data or an error in hand, so the loading text can be empty.
  return (
    <Loaded load={load} loading="">
      {children}
    </Loaded>
  );
}

/**
 * An offline device doesn't count, even if it still names a printer. The check runs over all
 * devices, not just the three that are listed. If the account says connected but no device passes,
 * `noPrinter` is empty, so that the rows don't contradict the account.
 */
const hasPrinter = ({ online, printerName }: CrewDevice) => online && printerName !== '';

function DeviceRow({ device, now, noPrinter }: { device: CrewDevice; now: number; noPrinter: string }) {
  const { deviceName, deviceId, appVersion, battery, lastSeen, printerName, pendingPrintCount, online } =
    device;
  // `??` keeps a battery of 0 as "0%" and puts a dash only for a missing value. The version uses
  // `||`, because an empty one should show a dash too.
  const state = `App ${appVersion || '-'} • Battery ${battery ?? '-'}% • ${crewRelativeTime(lastSeen, now)}`;
  // A named printer gives its name, and without one it reads "Printer Not connected". If
  // `noPrinter` is empty as well, `trim` takes off the blank at the end and just "Printer" is
  // left.
  const printer = `Printer ${printerName || noPrinter}`.trim();
  return (
    <StatusRow
      label={deviceName || deviceId}
      hint={`${state}\n${printer} • Queue ${pendingPrintCount}`}
      badges={[online ? { label: 'Online', variant: 'success' } : { label: 'Offline', variant: 'neutral' }]}
    />
  );
}

interface ActionProps {
  id: string;
  label: string;
  /**
   * The key is supplied by `useCrewAction`; the button passes only the id.
   */
  send: (id: string, key: string) => Promise<unknown>;
  done: string;
}

/**
 * A component of its own, so that each button has its own `useCrewAction`: while a test print is
 * being sent, the logout button doesn't show as loading.
 */
function ActionButton({ id, label, send, done }: ActionProps) {
  const { busy, act } = useCrewAction(send, done);
  return <Button variant="ghost" label={label} loading={busy} onPress={once(() => act(id))} />;
}

/**
 * Raises the first letter of each word: "5 min ago" becomes "5 Min Ago". The match may include the
 * blank before the letter, which `toUpperCase` leaves alone. `\p{L}` covers letters of any script
 * and needs the `u` flag.
 */
const inCapitals = (text: string) => text.replace(/(^|\s)\p{L}/gu, (letter) => letter.toUpperCase());

const styles = StyleSheet.create({
  details: { gap: Space[4] },
  name: { ...Type.bodyLg, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  line: { ...Type.body, color: Colors.textSecondary },
});
