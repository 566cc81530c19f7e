import { Labelled } from '@/components/Labelled';
import { Segments } from '@/components/Segments';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { paperSizeOf } from './paperSize';

const SIZES = [
  { key: '58mm', label: '58mm' },
  { key: '80mm', label: '80mm' },
] as const;

export function PaperWidthField() {
  const { paperSize, setPaperSize } = usePosSettingsStore();
  return (
    <Labelled label="Paper width" hint="Must match the physical roll in your printer">
      <Segments value={paperSizeOf(paperSize)} options={SIZES} onChange={setPaperSize} />
    </Labelled>
  );
}
