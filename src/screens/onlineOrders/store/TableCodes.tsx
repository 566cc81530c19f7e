import { Text } from 'react-native';
import { Card } from '@/components/Card';
import type { Load } from '@/components/Load';
import { RetryState } from '@/components/RetryState';
import type { TableCode } from '@/domain/onlineOrders/store';
import { shareTableQrsPdf } from '@/domain/tables/qrPosters';
import { useTranslation } from '@/i18n';
import { Colors, Type } from '@/theme';
import { tellShared } from './sharing';
import { Buttons, TaskButton } from './TaskButton';

interface Props {
  load: Load<TableCode[]>;
  restaurantName: string;
}

export function TableCodes({ load, restaurantName }: Props) {
  const { t } = useTranslation();
  const tables = load.data ?? [];
  return (
    <Card
      title="Table QR codes"
      subtitle="Printable QR for each table — customers scan and order without waiting for staff."
    >
      {load.isError && !load.data ? (
        <RetryState title={t.onlineTablesUnknown} onRetry={() => void load.refetch()} />
      ) : (
        <>
          {load.data && (
            <Text style={[Type.bodyMd, { color: Colors.textPrimary }]}>
              {tables.length} {tables.length === 1 ? 'table' : 'tables'} ready for export
            </Text>
          )}
          <Buttons>
            <TaskButton
              label="Download all table QRs (PDF)"
              icon="grid-outline"
              disabled={tables.length === 0}
              task={() =>
                tellShared(shareTableQrsPdf({ restaurantName, tables }), {
                  title: 'Export failed',
                  failed: 'Could not export table QRs',
                })
              }
            />
          </Buttons>
        </>
      )}
    </Card>
  );
}
