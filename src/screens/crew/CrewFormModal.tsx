import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { BottomSheet, SheetFooter } from '@/components/BottomSheet';
import { ChipRow } from '@/components/ChipRow';
import { DialogButtons } from '@/components/DialogButtons';
import { HeaderButton } from '@/components/HeaderButton';
import { Labelled } from '@/components/Labelled';
import { Loaded } from '@/components/Loaded';
import { RowGroup } from '@/components/RowGroup';
import type { SheetState } from '@/components/SheetFor';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import { useForm } from '@/components/useForm';
import { useWrite } from '@/components/useWrite';
import { crewApi } from '@/domain/crew/api';
import { saveCrewMember } from '@/domain/crew/changes';
import { generateCrewPassword } from '@/domain/crew/credentials';
import {
  buildCrewSaveBody,
  emptyForm,
  faultOfCrewForm,
  formFromCrew,
  MAIN_KITCHEN,
} from '@/domain/crew/form';
import { CREW_ROLE_OPTIONS, CREW_SETTING_OPTIONS, DEFAULT_CREW_PERMISSIONS } from '@/domain/crew/options';
import type { CrewCredentials, CrewMember, CrewSaveBody } from '@/domain/crew/types';
import { useCrewPermissions, useFreshCrewMember } from '@/domain/crew/useCrew';
import { dialogs } from '@/platform/dialogs';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';
import { TITLE } from './crewWords';

interface Handlers {
  onClose: () => void;
  /** Called even if the form was closed before the server answered: the new password is shown nowhere else. */
  onCreated: (credentials: CrewCredentials) => void;
  /** Without `member` the change still waits for the network. */
  onSaved: (member?: CrewMember) => void;
}

interface Props extends SheetState, Handlers {
  /** Null for a new account. */
  member: CrewMember | null;
}

/** Creates an account for the crew, or changes one. */
export function CrewFormModal({ open, onClosed, member, ...handlers }: Props) {
  return (
    <BottomSheet
      open={open}
      onClosed={onClosed}
      onClose={handlers.onClose}
      ownScroll
      tabletWidth={560}
      title={member ? 'Edit Crew' : 'Create Crew App Credentials'}
    >
      {member ? <EditedMember id={member._id} {...handlers} /> : <Form member={null} {...handlers} />}
    </BottomSheet>
  );
}

const EditedMember = ({ id, ...handlers }: Handlers & { id: string }) => (
  <Loaded load={useFreshCrewMember(id)} loading="Loading crew…">
    {(member) => <Form member={member} {...handlers} />}
  </Loaded>
);

function Form({ member, onClose, onCreated, onSaved }: Handlers & Pick<Props, 'member'>) {
  const isNew = member === null;
  const { form, changed, field, toggle, choice, change } = useForm(() =>
    member ? formFromCrew(member) : emptyForm(),
  );
  const { busy, write } = useWrite();
  const { data: known = [] } = useCrewPermissions();
  const offered = known.length > 0 ? known : DEFAULT_CREW_PERMISSIONS;

  const create = async (body: CrewSaveBody, key: string) => {
    const created = await crewApi.create(body, key);
    onCreated({
      name: created.name || form.name.trim(),
      loginId: created.email || created.mobile || form.email.trim() || form.mobile.trim(),
      password: form.password,
      kitchenName: created.assignedKitchenName || form.assignedKitchenName.trim() || MAIN_KITCHEN,
    });
    return created;
  };
  const save = () => {
    const fault = faultOfCrewForm(form, isNew);
    if (fault) {
      void dialogs.alert(TITLE, fault);
      return;
    }
    const body = buildCrewSaveBody(isNew ? form : changed, isNew);
    if (Object.keys(body).length === 0) {
      onClose();
      return;
    }
    void write({
      body,
      send: (sent, key) => (member ? saveCrewMember(member, sent, key) : create(sent, key)),
      title: TITLE,
      failed: 'Could not save crew member',
      done: { title: isNew ? 'Crew added' : 'Crew updated', subtitle: form.name.trim() },
      onDone: onSaved,
    });
  };
  const switchPermission = (key: string, isOn: boolean) =>
    change({
      permissions: isOn ? [...form.permissions, key] : form.permissions.filter((other) => other !== key),
    });

  return (
    <>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        style={styles.scroll}
        contentContainerStyle={styles.fields}
      >
        {isNew && (
          <View style={styles.note}>
            <Text style={styles.noteTitle}>Crew app login</Text>
            <Text style={styles.noteText}>
              Create a separate username and temporary password for the kitchen Crew App.
            </Text>
          </View>
        )}
        <TextField label="Full Name" autoCapitalize="words" {...field('name')} />
        <TextField label="Mobile Number" keyboardType="phone-pad" {...field('mobile')} />
        <TextField
          label="Email (optional)"
          keyboardType="email-address"
          autoCapitalize="none"
          autoCorrect={false}
          {...field('email')}
        />
        <TextField
          label={isNew ? 'Password' : 'New Password (optional)'}
          secureTextEntry
          autoCapitalize="none"
          autoComplete="new-password"
          {...field('password')}
          trailing={
            isNew && (
              <HeaderButton
                label="Generate a new password"
                icon="refresh"
                onPress={() => {
                  const password = generateCrewPassword();
                  change({ password, confirmPassword: password });
                }}
              />
            )
          }
        />
        <TextField
          label="Confirm Password"
          secureTextEntry
          autoCapitalize="none"
          autoComplete="new-password"
          {...field('confirmPassword')}
        />
        <TextField label="Employee ID" {...field('employeeId')} />
        <Labelled label="Role">
          <ChipRow wrap accessibilityLabel="Role" options={CREW_ROLE_OPTIONS} {...choice('role')} />
        </Labelled>
        <TextField label="Kitchen IDs (comma separated)" autoCapitalize="none" {...field('kitchenIds')} />
        <TextField label="Kitchen Name" {...field('assignedKitchenName')} />
        <RowGroup title="Permissions">
          {offered.map((key) => (
            <SwitchRow
              key={key}
              label={key}
              value={form.permissions.includes(key)}
              onValueChange={(isOn) => switchPermission(key, isOn)}
            />
          ))}
        </RowGroup>
        <RowGroup title="Notification & Printing">
          {CREW_SETTING_OPTIONS.map(({ key, label }) => (
            <SwitchRow
              key={key}
              label={label}
              value={form.settings[key] === true}
              onValueChange={(isOn) => change({ settings: { ...form.settings, [key]: isOn } })}
            />
          ))}
        </RowGroup>
        <RowGroup>
          <SwitchRow label="Active" {...toggle('isActive')} />
        </RowGroup>
      </ScrollView>
      <SheetFooter>
        <DialogButtons
          label={isNew ? 'Create Credentials' : 'Save Changes'}
          busy={busy}
          onCancel={onClose}
          onSubmit={save}
        />
      </SheetFooter>
    </>
  );
}

const styles = StyleSheet.create({
  scroll: { flexGrow: 0, flexShrink: 1 },
  fields: { gap: Space[4], paddingHorizontal: Space[5], paddingTop: Space[1], paddingBottom: Space[4] },
  note: {
    gap: Space[1],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.primarySubtle,
  },
  noteTitle: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.primaryPressed },
  noteText: { ...Type.body, color: Colors.primaryPressed },
});
