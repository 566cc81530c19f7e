import { useTranslation } from '@/i18n';
import { Row } from './Row';
import { RowGroup } from './RowGroup';

interface Props {
  rows: readonly { id: string; label: string; hint?: string; value?: string }[];
}

/** New records that wait for the network. The list lacks them: without these rows the user would add them again. */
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
