import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { tableLabel } from '@/domain/tables/tableTexts';
import type { TableRow } from '@/domain/tables/types';
import { formatMsg, useTranslation } from '@/i18n';
import { useArrival } from '@/platform/secondTap';
import { Colors, IconSize } from '@/theme';
import { textOf } from '@/utils/serverValues';

interface Props {
  table: TableRow | undefined;
  onConfirm: (table: TableRow) => void;
}

/** Makes the chosen table the active one. */
export function ConfirmBar({ table, onConfirm }: Props) {
  const { t } = useTranslation();
  // On a phone on its side the button appears under the finger that has just chosen a table.
  useArrival(table !== undefined);
  if (!table) return <Button disabled label={t.tableSelectToContinue} />;
  const seats = Number(table.capacity ?? Number.NaN);
  const words = [
    tableLabel(table),
    Number.isFinite(seats) ? formatMsg(t.tableSeatsWithCount, { count: seats }) : '—',
    textOf(table.section) || t.tableDefaultSection,
  ];
  return (
    <Button
      label={`${t.tableConfirmPrefix}${words.join(' · ')}`}
      leftIcon={<Icon name="checkmark" size={IconSize.sm} color={Colors.textInverse} />}
      onPress={() => onConfirm(table)}
    />
  );
}
