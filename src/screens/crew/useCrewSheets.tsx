/*
 * Holds the state of three sheets: the account form, the password reset and the credentials of a
 * new account. The screen opens the first two through the returned functions, while the third
 * follows from the form's `onCreated`. A sheet shows as long as its subject is set, and closing it
 * sets null.
 */
import { useState } from 'react';
import { SheetFor } from '@/components/SheetFor';
import type { CrewCredentials, CrewMember } from '@/domain/crew/types';
import { CrewCredentialsModal } from './CrewCredentialsModal';
import { CrewFormModal } from './CrewFormModal';
import { ResetPasswordModal } from './ResetPasswordModal';

/** The sheets in which accounts are made and changed; a screen draws `sheets`. */
export function useCrewSheets(onSaved: (member: CrewMember) => void) {
  const [edited, setEdited] = useState<CrewMember | 'new' | null>(null);
  // Outlasts `edited`: it turns false only when SheetFor reports the form closed. Until then new
  // credentials are held back, so the two sheets never stand over each other.
  const [isFormThere, setFormThere] = useState(false);
  const [resetting, setResetting] = useState<CrewMember | null>(null);
  const [credentials, setCredentials] = useState<CrewCredentials | null>(null);
  return {
    // Takes 'new' for an account still to be made, which the form gets as a null member.
    edit(member: CrewMember | 'new') {
      setFormThere(true);
      setEdited(member);
    },
    resetPassword: setResetting,
    sheets: (
      <>
        <SheetFor subject={edited} onClosed={() => setFormThere(false)}>
          {(member, sheet) => (
            <CrewFormModal
              {...sheet}
              member={member === 'new' ? null : member}
              onClose={() => setEdited(null)}
              onCreated={setCredentials}
              onSaved={(saved) => {
                // The form may finish without a record. It closes then too, but the screen isn't
                // told.
                if (saved) onSaved(saved);
                setEdited(null);
              }}
            />
          )}
        </SheetFor>
        <SheetFor subject={resetting}>
          {(member, sheet) => (
            <ResetPasswordModal {...sheet} member={member} onClose={() => setResetting(null)} />
          )}
        </SheetFor>
        <SheetFor subject={!isFormThere && credentials}>
          {(created, sheet) => (
            <CrewCredentialsModal {...sheet} credentials={created} onClose={() => setCredentials(null)} />
          )}
        </SheetFor>
      </>
    ),
  };
}
