import { ChipRow } from '@/components/ChipRow';
import { Labelled } from '@/components/Labelled';
import { findEntryUnit, type StockEntryUnit, stockEntryUnits } from '@/domain/inventory/units';

interface Props {
  /** The ingredient's own unit. */
  unit: string;
  /** Key of the chosen unit. */
  value: string;
  onChange: (unit: StockEntryUnit) => void;
}

/** The unit in which a quantity is typed. The form itself converts the typed text when another unit is chosen. */
export function EntryUnitChips({ unit, value, onChange }: Props) {
  const units = stockEntryUnits(unit);
  if (units.length < 2) return null;
  return (
    <Labelled label="Unit">
      <ChipRow
        wrap
        accessibilityLabel="Unit"
        options={units.map(({ key, label }) => ({ value: key, label }))}
        value={value}
        onChange={(key) => onChange(findEntryUnit(unit, key))}
      />
    </Labelled>
  );
}
