import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { useWrite } from '@/components/useWrite';
import { answerCustomerRequest } from '@/domain/onlineOrders/changes';
import { formatCustomerOrderRequestDiffSummary } from '@/domain/orders/rules/changeRequests';
import type { CustomerOrderRequest, PosOrder, RequestedItemChange } from '@/domain/orders/types';
import { BorderRadius, FontWeight, Layout, Space, Type, useThemeColors } from '@/theme';
import { isSecondTap } from './doubleTap';
import { TimeAgo } from './TimeAgo';

/** A guest asks for another order, or for none. */
export function CustomerRequest({ order, request }: { order: PosOrder; request: CustomerOrderRequest }) {
  const { badge, warning } = useThemeColors();
  const { busy, write } = useWrite();
  const isModify = request.type === 'modify';
  const decide = (answer: 'accept' | 'reject') => {
    if (isSecondTap()) return;
    void write({
      body: { answer, requestId: request.requestId },
      send: () => answerCustomerRequest(order, request.requestId, answer),
      title: 'Request failed',
      failed: 'Could not update customer request.',
    });
  };
  return (
    <View style={[styles.box, { backgroundColor: badge.warning.bg, borderColor: warning }]}>
      <Text style={[styles.title, { color: badge.warning.text }]}>
        Customer wants to {isModify ? 'modify' : 'cancel'} this order
      </Text>
      <Text style={[Type.caption, { color: badge.warning.text }]}>
        Requested <TimeAgo time={request.requestedAt} />
      </Text>
      {isModify && <Changes request={request} />}
      <View style={styles.buttons}>
        <Button
          size="sm"
          label="Accept"
          disabled={busy}
          onPress={() => decide('accept')}
          style={styles.button}
        />
        <Button
          size="sm"
          variant="destructive"
          label="Reject"
          disabled={busy}
          onPress={() => decide('reject')}
          style={styles.button}
        />
      </View>
    </View>
  );
}

function Changes({ request }: { request: CustomerOrderRequest }) {
  const { badge } = useThemeColors();
  const { addedItems = [], removedItems = [], quantityChanges = [] } = request;
  if (addedItems.length + removedItems.length + quantityChanges.length === 0) {
    return (
      <Text style={[Type.label, { color: badge.warning.text }]}>
        {formatCustomerOrderRequestDiffSummary(request) || 'Open order to review item changes'}
      </Text>
    );
  }
  return (
    <>
      <DiffLines title="Added" rows={addedItems} tone="add" />
      <DiffLines title="Removed" rows={removedItems} tone="remove" />
      <DiffLines title="Quantity changed" rows={quantityChanges} tone="change" />
    </>
  );
}

const TONES = {
  add: {
    color: '#15803d',
    write: ({ requestedQuantity, delta, name }: RequestedItemChange) =>
      `+${requestedQuantity ?? delta ?? 1} ${name}`,
  },
  remove: {
    color: '#b91c1c',
    write: ({ previousQuantity, delta = 1, name }: RequestedItemChange) =>
      `−${previousQuantity ?? Math.abs(delta)} ${name}`,
  },
  change: {
    color: '#92400e',
    write: ({ previousQuantity, requestedQuantity, name }: RequestedItemChange) =>
      `${name}: ${previousQuantity ?? '?'} → ${requestedQuantity ?? '?'}`,
  },
};

interface DiffProps {
  title: string;
  rows: readonly RequestedItemChange[];
  tone: keyof typeof TONES;
}

function DiffLines({ title, rows, tone }: DiffProps) {
  const { textPrimary } = useThemeColors();
  const { color, write } = TONES[tone];
  if (rows.length === 0) return null;
  return (
    <View>
      <Text style={[styles.change, { color }]}>{title}</Text>
      <Text style={[Type.label, { color: textPrimary }]}>{rows.map(write).join('\n')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  box: { gap: Space[1.5], padding: Space[3], borderWidth: Layout.divider, borderRadius: BorderRadius.md },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold },
  change: { ...Type.caption, fontWeight: FontWeight.bold },
  buttons: { flexDirection: 'row', gap: Space[2], paddingTop: Space[1] },
  button: { flex: 1 },
});
