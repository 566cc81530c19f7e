/*
 * The sheet that creates a crew account or edits a known one. A known account is first loaded
 * afresh and only then turned into a form, while a new one starts empty. Both forms hand their
 * fault, their body and their way of sending to `AccountForm`, which decides what the save button
 * does. A new account also reports its credentials through `onCreated`, before the write is
 * reported as saved.
 */
import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, Text, View } from 'react-native';
import { BottomSheet, SheetFooter } from '@/components/BottomSheet';
import { DialogButtons } from '@/components/DialogButtons';
import { HeaderButton } from '@/components/HeaderButton';
import { Loaded } from '@/components/Loaded';
import type { SheetState } from '@/components/SheetFor';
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
import type { CrewCredentials, CrewMember, CrewSaveBody } from '@/domain/crew/types';
import { useFreshCrewMember } from '@/domain/crew/useCrew';
import { dialogs } from '@/platform/dialogs';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';
import { CrewFields } from './CrewFields';
import { TITLE } from './crewWords';

interface Handlers {
  onClose: () => void;
  /** Without `member` the change still waits for the network. */
  onSaved: (member?: CrewMember) => void;
}

interface NewAccountProps extends Handlers {
  /** Called even if the form was closed before the server answered: the new password is shown nowhere else. */
  onCreated: (credentials: CrewCredentials) => void;
}

interface Props extends SheetState, NewAccountProps {
  /** Null for a new account. */
  member: CrewMember | null;
}

export function CrewFormModal({ open, onClosed, member, onCreated, ...handlers }: Props) {
  return (
    <BottomSheet
      open={open}
      onClosed={onClosed}
      onClose={handlers.onClose}
      ownScroll
      tabletWidth={560}
      title={member ? 'Edit Crew' : 'Create Crew App Credentials'}
    >
      {member ? (
        <Fresh id={member._id}>{(found) => <KnownAccount found={found} {...handlers} />}</Fresh>
      ) : (
        <NewAccount onCreated={onCreated} {...handlers} />
      )}
    </BottomSheet>
  );
}

/**
 * A component of its own because the hook may run only for a known account, and hooks can't be
 * called conditionally inside the modal. It also holds the form back until the account is there,
 * so `KnownAccount` can take its starting values from it.
 */
const Fresh = ({ id, children }: { id: string; children: (member: CrewMember) => ReactNode }) => (
  <Loaded load={useFreshCrewMember(id)} loading="Loading crew…">
    {children}
  </Loaded>
);

function NewAccount({ onCreated, ...handlers }: NewAccountProps) {
  const { form, change } = useForm(emptyForm);
  const create = async (body: CrewSaveBody, key: string) => {
    const created = await crewApi.create(body, key);
    // What the server stored comes first and the typed text fills the gaps. For the login that
    // means its email, then its mobile number, then the typed email, then the typed number. The
    // password comes from the form, as it was in the render that started the save, so later typing
    // doesn't change what is handed on.
    onCreated({
      name: created.name || form.name.trim(),
      loginId: created.email || created.mobile || form.email.trim() || form.mobile.trim(),
      password: form.password,
      kitchenName: created.assignedKitchenName || form.assignedKitchenName.trim() || MAIN_KITCHEN,
    });
    return created;
  };
  // Fills both fields at once. Setting the password alone would leave the confirmation with the
  // old text, and the two would no longer match.
  const renewPassword = () => {
    const password = generateCrewPassword();
    change({ password, confirmPassword: password });
  };
  return (
    <AccountForm
      {...handlers}
      fault={faultOfCrewForm(form, true)}
      body={buildCrewSaveBody(form, true)}
      send={create}
      label="Create Credentials"
      done={{ title: 'Crew added', subtitle: form.name.trim() }}
    >
      <View style={styles.note}>
        <Text style={styles.noteTitle}>Crew app login</Text>
        <Text style={styles.noteText}>
          Create a separate username and temporary password for the kitchen Crew App.
        </Text>
      </View>
      <CrewFields
        form={form}
        onChange={change}
        passwordLabel="Password"
        passwordButton={
          <HeaderButton label="Generate a new password" icon="refresh" onPress={renewPassword} />
        }
      />
    </AccountForm>
  );
}

function KnownAccount({ found, ...handlers }: Handlers & { found: CrewMember }) {
  // The fault is looked for in the whole form, but the body is built from `changed`. That way an
  // untouched form can yield an empty body, which `AccountForm` takes to mean that there is
  // nothing to save.
  const { form, changed, change } = useForm(() => formFromCrew(found));
  return (
    <AccountForm
      {...handlers}
      fault={faultOfCrewForm(form, false)}
      body={buildCrewSaveBody(changed, false)}
      send={(body, key) => saveCrewMember(found, body, key)}
      label="Save Changes"
      done={{ title: 'Crew updated', subtitle: form.name.trim() }}
    >
      <CrewFields form={form} onChange={change} passwordLabel="New Password (optional)" />
    </AccountForm>
  );
}

interface AccountFormProps extends Handlers {
  /** Why it can't be saved yet. */
  fault: string | null;
  /**
   * What is sent to the server. Without any keys, nothing is sent and the form closes.
   */
  body: CrewSaveBody;
  send: (body: CrewSaveBody, key: string) => Promise<CrewMember>;
  /** On the button that saves. */
  label: string;
  done: { title: string; subtitle: string };
  children: ReactNode;
}

/**
 * The part that both forms share: scrolling fields above a fixed footer, and the save itself. It
 * doesn't know whether the account is new; that difference lies in `body` and `send`.
 */
function AccountForm({ fault, body, send, label, done, onClose, onSaved, children }: AccountFormProps) {
  const { busy, write } = useWrite();
  const save = () => {
    // The order matters. The fault comes first, so a form with a fault is neither sent nor closed,
    // even if its body is empty. Only a form without a fault may close for want of changes, and
    // what remains is written.
    if (fault) void dialogs.alert(TITLE, fault);
    else if (Object.keys(body).length === 0) onClose();
    else
      void write({ body, send, title: TITLE, failed: 'Could not save crew member', done, onDone: onSaved });
  };
  // The sheet leaves scrolling to its content, so the fields scroll here and the footer stays in
  // view. With "handled", a tap on a button or switch among the fields works while the keyboard is
  // open, instead of merely closing it.
  return (
    <>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        style={styles.scroll}
        contentContainerStyle={styles.fields}
      >
        {children}
      </ScrollView>
      <SheetFooter>
        <DialogButtons label={label} busy={busy} onCancel={onClose} onSubmit={save} />
      </SheetFooter>
    </>
  );
}

/**
 * The scroll area is as high as its fields while there is room, and shrinks when there isn't, so
 * that the footer keeps its place.
 */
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
