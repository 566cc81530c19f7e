/*
 * Draws a box on an order whose guest has asked to modify or cancel it, with buttons to accept or
 * reject. For a modification it first lists what would change, as worked out by requestedChanges,
 * so staff can decide without opening the order. Either answer goes through the same write helper,
 * which supplies the busy flag and the failure messages. The box keeps no answer of its own, so
 * whether it is still shown depends on the parent.
 */
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { useWrite } from '@/components/useWrite';
import { answerCustomerRequest } from '@/domain/onlineOrders/changes';
import { requestedChanges } from '@/domain/orders/rules/changeRequests';
import type { CustomerOrderRequest, PosOrder } from '@/domain/orders/types';
import { Colors, FontWeight, Frame, Space, Type } from '@/theme';
import { entityId } from '@/utils/ids';
import { TimeAgo } from './TimeAgo';

/** A guest asks to change or cancel the order. */
export function CustomerRequest({ order, request }: { order: PosOrder; request: CustomerOrderRequest }) {
  const { busy, write } = useWrite();
  // Bound to this request and this order, not just to the place on screen. Both buttons must pass
  // their handler through `steady`, and the row takes its look from it, so a new button belongs in
  // that row and needs the same wrapping.
  const steady = useSteadyTaps(request.requestId ?? '', entityId(order));
  // Any type other than "modify" is presented as a cancellation.
  const isModify = request.type === 'modify';
  const decide = (answer: 'accept' | 'reject') => {
    // The body holds what distinguishes one answer from another: the request and the decision.
    // Both must match what `send` passes on.
    void write({
      body: { answer, requestId: request.requestId },
      send: () => answerCustomerRequest(order, request.requestId, answer),
      title: 'Request failed',
      failed: 'Could not update customer request.',
    });
  };
  return (
    <View style={styles.box}>
      <Text style={styles.title}>Customer wants to {isModify ? 'modify' : 'cancel'} this order</Text>
      <Text style={[Type.caption, { color: Colors.badge.warning.text }]}>
        Requested <TimeAgo time={request.requestedAt} />
      </Text>
      {isModify && <Changes request={request} />}
      <Animated.View style={[styles.buttons, steady.look]}>
        <Button
          size="sm"
          label="Accept"
          disabled={busy}
          onPress={steady(() => decide('accept'))}
          style={styles.button}
        />
        <Button
          size="sm"
          variant="destructive"
          label="Reject"
          disabled={busy}
          onPress={steady(() => decide('reject'))}
          style={styles.button}
        />
      </Animated.View>
    </View>
  );
}

function Changes({ request }: { request: CustomerOrderRequest }) {
  const { added, removed, changed } = requestedChanges(request);
  // A modification can arrive without any difference that can be listed. Instead of an empty space
  // the box then points to the order itself.
  if (added.length + removed.length + changed.length === 0) {
    return (
      <Text style={[Type.label, { color: Colors.badge.warning.text }]}>
        Open order to review item changes
      </Text>
    );
  }
  return (
    <>
      <DiffLines title="Added" rows={added} color="#15803d" />
      <DiffLines title="Removed" rows={removed} color="#b91c1c" />
      <DiffLines title="Quantity changed" rows={changed} color="#92400e" />
    </>
  );
}

interface DiffProps {
  title: string;
  /**
   * Finished lines of text, one per item; they are joined with line breaks into a single Text.
   */
  rows: readonly string[];
  color: string;
}

function DiffLines({ title, rows, color }: DiffProps) {
  // A group without rows disappears together with its title, so a request that only adds items
  // shows just "Added".
  if (rows.length === 0) return null;
  return (
    <View>
      <Text style={[styles.change, { color }]}>{title}</Text>
      <Text style={[Type.label, { color: Colors.textPrimary }]}>{rows.join('\n')}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  box: {
    ...Frame.md,
    gap: Space[1.5],
    padding: Space[3],
    backgroundColor: Colors.badge.warning.bg,
    borderColor: Colors.warning,
  },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.badge.warning.text },
  change: { ...Type.caption, fontWeight: FontWeight.bold },
  buttons: { flexDirection: 'row', gap: Space[2], paddingTop: Space[1] },
  button: { flex: 1 },
});
