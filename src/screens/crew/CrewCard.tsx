/*
 * Draws one crew account as a card, with its state and the buttons to edit, enable or disable, and
 * remove it. Opening and editing are left to the parent, while the status change and the removal
 * are sent from here, each with a busy state of its own. The card doesn't change the account it
 * was given: a new state shows when the parent passes a new `member`.
 */
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Initials } from '@/components/Initials';
import { ListCard } from '@/components/ListCard';
import { Pill } from '@/components/Pill';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { useNow } from '@/components/useNow';
import { crewApi } from '@/domain/crew/api';
import { setCrewActive } from '@/domain/crew/changes';
import type { CrewMember } from '@/domain/crew/types';
import { once } from '@/platform/secondTap';
import { userConfirms } from '@/platform/userConfirms';
import { serverNow } from '@/server/session/serverClock';
import { Colors, Space, Type } from '@/theme';
import { firstLetters } from '@/utils/firstLetters';
import { contactOf, crewRelativeTime, placeOf } from './crewWords';
import { useCrewAction } from './useCrewAction';

interface Props {
  member: CrewMember;
  /**
   * Gives the card a border in the primary colour.
   */
  isSelected: boolean;
  onOpen: (member: CrewMember) => void;
  onEdit: (member: CrewMember) => void;
  /** Called when the account's removal has been confirmed, before the server has done it. */
  onRemove: () => void;
}

export function CrewCard({ member, isSelected, onOpen, onEdit, onRemove }: Props) {
  const { _id, name, isActive, isOnline, isPrinterConnected } = member;
  // The time comes from `serverNow`, and the "Last active" text below is measured against it.
  const now = useNow(60_000, serverNow);
  // The button says only on or off. This wrapper puts the account's id in front and passes on the
  // key that `useCrewAction` supplies.
  const status = useCrewAction((isOn: boolean, key) => setCrewActive(_id, isOn, key), 'Crew status updated');
  const removal = useCrewAction(crewApi.remove, 'Crew removed');
  // Enable and Disable take turns in the same place, so a tap meant for one could land on the
  // other. That is why `isActive` is handed over here, and why the two buttons that change the
  // account go through `steady`.
  const steady = useSteadyTaps(String(isActive), _id);

  // A refusal leaves everything as it is. After a yes the parent is told first, then the request
  // goes out without being awaited, so this function ends before the server answers. From then on
  // `removal.busy` is what shows that the work is still running.
  const remove = async () => {
    const question = `${name} will no longer be able to login.`;
    const answers = { cancel: 'Cancel', destructive: 'Remove' };
    if (!(await userConfirms('Remove crew member?', question, answers))) return;
    onRemove();
    void removal.act(_id);
  };

  return (
    <ListCard
      title={name}
      meta={contactOf(member)}
      leading={<Initials letters={firstLetters(name, 2).toUpperCase()} />}
      onPress={once(() => onOpen(member))}
      style={isSelected && styles.selected}
      footer={
        <>
          <Button
            size="sm"
            variant="secondary"
            label="Edit"
            aria-valuetext={name}
            onPress={once(() => onEdit(member))}
          />
          <Animated.View style={[styles.steady, steady.look]}>
            <Button
              size="sm"
              variant="ghost"
              label={isActive ? 'Disable' : 'Enable'}
              aria-valuetext={name}
              loading={status.busy}
              onPress={steady(once(() => status.act(!isActive)))}
            />
            <Button
              size="sm"
              variant="destructive"
              label="Remove"
              aria-valuetext={name}
              loading={removal.busy}
              onPress={steady(once(remove))}
            />
          </Animated.View>
        </>
      }
    >
      <Text style={styles.line}>{placeOf(member)}</Text>
      <View style={styles.pills}>
        <StatusPill label={isActive ? 'Active' : 'Inactive'} tone={isActive ? 'success' : 'neutral'} />
        <StatusPill label={isOnline ? 'Online' : 'Offline'} tone={isOnline ? 'success' : 'neutral'} />
        <StatusPill
          label={isPrinterConnected ? 'Printer connected' : 'Printer disconnected'}
          tone={isPrinterConnected ? 'success' : 'warning'}
        />
      </View>
      <Text style={styles.line}>
        {`Last active: ${crewRelativeTime(member.lastActiveAt, now)}\nOrders today: ${member.todayOrdersCount}`}
      </Text>
    </ListCard>
  );
}

/**
 * Turns a tone into colours. The theme calls the foreground `text` and `Pill` calls it `fg`, so
 * the pair is renamed here and the card has to name only the tone.
 */
function StatusPill({ label, tone }: { label: string; tone: 'success' | 'warning' | 'neutral' }) {
  const { bg, text } = Colors.badge[tone];
  return <Pill label={label} look={{ bg, fg: text }} />;
}

const styles = StyleSheet.create({
  steady: { flexDirection: 'row', gap: Space[2] },
  selected: { borderColor: Colors.primary },
  line: { ...Type.caption, color: Colors.textSecondary },
  pills: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[1.5], paddingVertical: Space[0.5] },
});
