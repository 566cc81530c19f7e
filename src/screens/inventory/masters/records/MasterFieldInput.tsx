/*
 * Draws the input for one field of a master form: a switch, a row of chips or a text field. Each
 * of them takes its value as text and reports text, so the form can hold one map of strings.
 */
import { ChipRow } from '@/components/ChipRow';
import { Labelled } from '@/components/Labelled';
import { SwitchRow } from '@/components/SwitchRow';
import { TextField } from '@/components/TextField';
import type { InventoryMasterField } from '@/domain/inventory/masters/kinds';
import { useTranslation } from '@/i18n';

interface Props {
  field: InventoryMasterField;
  value: string;
  onChange: (value: string) => void;
}

export function MasterFieldInput({
  field: { labelKey, type, options = [], keyboard },
  value,
  onChange,
}: Props) {
  const { t } = useTranslation();
  const label = t[labelKey];
  // Only 'true' counts as on; an empty text shows as off.
  if (type === 'boolean') {
    return (
      <SwitchRow label={label} value={value === 'true'} onValueChange={(isOn) => onChange(String(isOn))} />
    );
  }
  if (type === 'select') {
    return (
      <Labelled label={label}>
        <ChipRow wrap accessibilityLabel={label} options={options} value={value} onChange={onChange} />
      </Labelled>
    );
  }
  // Number fields end here too. Their text is not parsed while typing, so a half-typed "7," can
  // stand; findFault judges it on saving.
  return (
    <TextField
      label={label}
      placeholder={label}
      keyboardType={keyboard}
      maxLength={200}
      value={value}
      onChangeText={onChange}
    />
  );
}
