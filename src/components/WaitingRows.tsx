import { useTranslation } from '@/i18n';
import { Row } from './Row';
import { RowGroup } from './RowGroup';

interface Props {
  rows: readonly { id: string; label: string; hint?: string; value?: string }[];
}

/** New records that the server doesn't have yet. Nobody sees them in the list, and would add them once more. */
export function WaitingRows({ rows }: Props) {
  const { t } = useTranslation();
  return (
    <RowGroup title={t.menuWaiting}>
      {rows.map(({ id, ...row }) => (
        <Row key={id} icon="cloud-upload-outline" {...row} />
      ))}
    </RowGroup>
  );
}
