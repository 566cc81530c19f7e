/*
 * Draws the inputs for a crew account, the same ones for a new and for a known account. It keeps
 * no form state: values come from `form`, and edits go up through `onChange` as the part that
 * changed. `inputsOf` binds the simple fields by name, while permissions and settings build their
 * part by hand, because one is a list and the other a nested object. A setting that the form lacks
 * shows as off.
 */
import type { ReactNode } from 'react';
import { ChipRow } from '@/components/ChipRow';
import { inputsOf } from '@/components/inputsOf';
import { Labelled } from '@/components/Labelled';
import { RowGroup } from '@/components/RowGroup';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import type { CrewForm } from '@/domain/crew/form';
import { CREW_ROLE_OPTIONS, CREW_SETTING_OPTIONS, DEFAULT_CREW_PERMISSIONS } from '@/domain/crew/options';
import { useCrewPermissions } from '@/domain/crew/useCrew';
import { useTranslation } from '@/i18n';

interface Props {
  form: CrewForm;
  /**
   * Gets only the fields that changed, but a list or nested object comes whole: switching one
   * setting sends all settings with that one replaced. So the owner can merge the part at the top
   * level without losing the others.
   */
  onChange: (part: Partial<CrewForm>) => void;
  passwordLabel: string;
  /** At the end of the password's field. */
  passwordButton?: ReactNode;
}

/** All that an account holds. */
export function CrewFields({ form, onChange, passwordLabel, passwordButton }: Props) {
  const { t } = useTranslation();
  const { field, toggle, choice } = inputsOf(form, onChange);
  const { data: known = [] } = useCrewPermissions();
  // While the list is loading, if it can't be loaded, or if it comes back empty, the built-in
  // permissions are offered, so the section isn't left without switches.
  const permissions = known.length > 0 ? known : DEFAULT_CREW_PERMISSIONS;
  // Shared by both password fields, so that they can't drift apart. "new-password" tells the
  // system's autofill that a new password is being set, not a stored one asked for.
  const password = { secureTextEntry: true, autoCapitalize: 'none', autoComplete: 'new-password' } as const;
  return (
    <>
      <TextField label="Full Name" autoCapitalize="words" {...field('name')} />
      <TextField label="Mobile Number" keyboardType="phone-pad" {...field('mobile')} />
      <TextField
        label="Email (optional)"
        keyboardType="email-address"
        autoCapitalize="none"
        autoCorrect={false}
        {...field('email')}
      />
      <TextField label={passwordLabel} trailing={passwordButton} {...password} {...field('password')} />
      <TextField label="Confirm Password" {...password} {...field('confirmPassword')} />
      <TextField label="Employee ID" {...field('employeeId')} />
      <Labelled label="Role">
        <ChipRow wrap accessibilityLabel="Role" options={CREW_ROLE_OPTIONS} {...choice('role')} />
      </Labelled>
      <TextField
        label="Kitchen IDs (comma separated)"
        hint={t.crewKitchensHint}
        autoCapitalize="none"
        {...field('kitchenIds')}
      />
      <TextField label="Kitchen Name" {...field('assignedKitchenName')} />
      <RowGroup title="Permissions">
        {permissions.map((key) => (
          <SwitchRow
            key={key}
            label={key}
            value={form.permissions.includes(key)}
            onValueChange={(isOn) => {
              // Taking the key out before adding it keeps it from being listed twice. With [a, b],
              // switching c on gives [a, b, c], and switching a off gives [b]. Permissions that
              // the account has but the switches don't show stay in the list.
              const others = form.permissions.filter((other) => other !== key);
              onChange({ permissions: isOn ? [...others, key] : others });
            }}
          />
        ))}
      </RowGroup>
      <RowGroup title="Notification & Printing">
        {CREW_SETTING_OPTIONS.map(({ key, label }) => (
          <SwitchRow
            key={key}
            label={label}
            value={form.settings[key] === true}
            onValueChange={(isOn) => onChange({ settings: { ...form.settings, [key]: isOn } })}
          />
        ))}
      </RowGroup>
      <RowGroup>
        <SwitchRow label="Active" {...toggle('isActive')} />
      </RowGroup>
    </>
  );
}
