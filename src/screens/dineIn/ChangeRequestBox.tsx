import { Animated, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { requestedChanges } from '@/domain/orders/rules/changeRequests';
import type { CustomerOrderRequest } from '@/domain/orders/types';
import { Colors, FontWeight, Frame, Space, Type } from '@/theme';

interface Props {
  request: CustomerOrderRequest;
  isBusy: boolean;
  onAnswer: (action: 'accept' | 'reject') => void;
}

/** What a guest asks to change in the order. It shows above the order until staff have answered. */
export function ChangeRequestBox({ request, isBusy, onAnswer }: Props) {
  const isCancel = request.type === 'cancel';
  // The box appears without staff's doing, and pushes what they are about to tap. So its buttons take no taps for a
  // moment.
  const steady = useSteadyTaps(request.requestId ?? '', '', true);
  return (
    <View accessibilityRole="alert" style={styles.box}>
      <Text style={styles.title}>
        {isCancel ? 'Customer requested to cancel this order' : 'Customer requested to modify this order'}
      </Text>
      <Text style={[Type.label, { color: Colors.textMutedStrong }]}>
        {isCancel
          ? 'Accept to cancel, or reject to keep the order.'
          : "Accept to apply the customer's item changes and reprint the KOT."}
      </Text>
      {request.type === 'modify' && <Changes request={request} />}
      <Animated.View style={[styles.buttons, steady.look]}>
        <Button
          label={isBusy ? '…' : 'Accept'}
          disabled={isBusy}
          onPress={steady(() => onAnswer('accept'))}
          style={styles.button}
        />
        <Button
          variant="destructive"
          label={isBusy ? '…' : 'Reject'}
          disabled={isBusy}
          onPress={steady(() => onAnswer('reject'))}
          style={styles.button}
        />
      </Animated.View>
    </View>
  );
}

function Changes({ request }: { request: CustomerOrderRequest }) {
  const { added, removed, changed } = requestedChanges(request);
  const changes = [
    ...added.map((text) => ({ text, color: Colors.badge.success.text })),
    ...removed.map((text) => ({ text, color: Colors.badge.error.text })),
    ...changed.map((text) => ({ text, color: Colors.badge.warning.text })),
  ];
  if (changes.length === 0) {
    changes.push({ text: 'Review item changes before accepting.', color: Colors.badge.warning.text });
  }
  return changes.map(({ text, color }) => (
    <Text key={text} style={[styles.change, { color }]}>
      {text}
    </Text>
  ));
}

const styles = StyleSheet.create({
  box: {
    ...Frame.lg,
    gap: Space[1.5],
    padding: Space[3],
    backgroundColor: Colors.badge.warning.bg,
    borderColor: Colors.warning,
  },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  change: { ...Type.label, fontWeight: FontWeight.bold },
  buttons: { flexDirection: 'row', gap: Space[2], marginTop: Space[1] },
  button: { flex: 1 },
});
