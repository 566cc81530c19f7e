/*
 * Shows the restaurant's review QR code with its link, and the ways to download, share, renew and
 * print it on bills. All state and actions come from `useRestaurantCode`; this card only chooses
 * what to show. The middle holds a spinner while busy, otherwise the code or the fault with a
 * retry button.
 */
import { ActivityIndicator, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Card } from '@/components/Card';
import { FieldRow } from '@/components/FieldRow';
import { SwitchRow } from '@/components/SwitchRow';
import { QrView } from '@/platform/qr';
import { BorderRadius, Colors, Space, Type } from '@/theme';
import { useRestaurantCode } from './useRestaurantCode';

/**
 * Side of the code in the layout. The exported picture has its own, larger size.
 */
const SIZE = 180;

export function ReviewQrCard() {
  const code = useRestaurantCode();
  // `fault` is null whenever there is a `url`, so the code and the error never appear together. A
  // renewal also sets `isBusy`, which hides the old code while it is being replaced.
  const { url, fault, isBusy, isRenewing } = code;
  // Download stays enabled without a link because it loads the code itself when needed. Sharing
  // has no such step and therefore needs `url`. The renewal is a plain text, so it loses its
  // `onPress` while one is running.
  return (
    <Card
      title="Your review QR"
      subtitle="Print or display this at your counter. Guests scan to leave feedback — no order needed."
    >
      <SwitchRow
        label="Print review QR on bill"
        hint="Adds a feedback QR to the bottom of printed customer bills"
        value={code.isOnBills}
        onValueChange={code.setOnBills}
      />
      <View style={styles.code}>
        {isBusy && <ActivityIndicator color={Colors.primary} />}
        {!isBusy && url && (
          <>
            <View style={styles.frame}>
              <QrView text={url} size={SIZE} />
            </View>
            <Text numberOfLines={2} style={styles.link}>
              {url}
            </Text>
          </>
        )}
        {!isBusy && fault && (
          <>
            <Text style={styles.fault}>{fault}</Text>
            <Button size="sm" variant="secondary" label="Retry" onPress={() => void code.reload()} />
          </>
        )}
      </View>
      <FieldRow>
        <Button label="Download QR" disabled={isBusy} onPress={() => void code.download()} />
        <Button
          variant="secondary"
          label="Share link"
          disabled={!url}
          onPress={() => void code.shareLink()}
        />
      </FieldRow>
      <Text
        accessibilityRole="button"
        aria-disabled={isRenewing}
        style={[styles.renew, isRenewing && styles.faint]}
        onPress={isRenewing ? undefined : () => void code.renew()}
      >
        Generate new QR (invalidates old prints)
      </Text>
    </Card>
  );
}

/**
 * The minimum height is that of the framed code, its side plus the padding above and below, so the
 * buttons beneath don't jump up while the spinner is shown.
 */
const styles = StyleSheet.create({
  code: { alignItems: 'center', justifyContent: 'center', gap: Space[2], minHeight: SIZE + 2 * Space[3] },
  frame: { padding: Space[3], borderRadius: BorderRadius.md, backgroundColor: Colors.surface },
  link: { ...Type.caption, textAlign: 'center', color: Colors.textSecondary },
  fault: { ...Type.body, textAlign: 'center', color: Colors.badge.error.text },
  renew: { ...Type.label, padding: Space[2], textAlign: 'center', color: Colors.textLink },
  faint: { opacity: 0.45 },
});
