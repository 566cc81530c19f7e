import { Pressable, StyleSheet, Text, View } from 'react-native';
import { formatMsg, timeWords, useTranslation } from '@/i18n';
import { Colors, FontWeight, Space, Type } from '@/theme';
import { formatAbsolute } from '@/utils/timeFormatter';

/** "No connection. As of Today, 7:40 pm"; '' for null. */
export function useAsOf(ms: number | null): string {
  const { t, language } = useTranslation();
  if (ms === null) return '';
  const time = formatAbsolute(ms, { includeTime: true, strings: timeWords[language] });
  return formatMsg(t.lastKnownAsOf, { time });
}

interface Props {
  /** Why the list may be out of date; nothing shows without a reason. */
  reason: string | null;
  onRetry: () => void;
}

/** Stands above a list that could not be read anew. */
export function OutOfDate({ reason, onRetry }: Props) {
  const { t } = useTranslation();
  if (!reason) return null;
  return (
    <View style={styles.line}>
      <Text accessibilityRole="alert" style={styles.reason}>
        {reason}
        {reason.endsWith('.') ? ' ' : '. '}Pull to retry.
      </Text>
      {/* For browsers, where a list can't be pulled down. */}
      <Pressable accessibilityRole="button" hitSlop={Space[3]} onPress={onRetry}>
        <Text style={styles.retry}>{t.tableRetry}</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  line: { flexDirection: 'row', alignItems: 'center', gap: Space[3] },
  reason: { ...Type.label, flex: 1, color: Colors.badge.error.text },
  retry: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primary },
});
