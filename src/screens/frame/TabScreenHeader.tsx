/*
 * Draws the header bar of a tab and lets the tab's screen fill it. A screen passes its subtitle
 * and right-hand content to the hook, which registers a header with the navigator; that header
 * renders the bar inside the host that adds the offline strip and the room for the status bar.
 */
import { useNavigation } from '@react-navigation/native';
import { type ReactNode, useLayoutEffect } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { type MessageKey, useTranslation } from '@/i18n';
import { Colors, Space } from '@/theme';
import { TabHeaderHost } from './TabHeaderHost';

interface HeaderContent {
  subtitle?: string;
  /** Stands at the right-hand end. */
  right?: ReactNode;
}

/**
 * Keyed by the tab's name. The values are message keys, not texts, so the title follows the
 * language.
 */
const titles: Record<string, MessageKey | undefined> = {
  Billing: 'tabBilling',
  Orders: 'tabOrders',
  Reports: 'tabReports',
  Settings: 'tabSettings',
};

export function TabScreenHeader({ tabName, subtitle, right }: HeaderContent & { tabName: string }) {
  const { t } = useTranslation();
  // A name without an entry is shown as it stands. An empty subtitle counts as none, which also
  // gives the lower bar, 48 instead of 56.
  const title = titles[tabName];
  return (
    <TabHeaderHost>
      <View style={[styles.bar, { minHeight: subtitle ? 56 : 48 }]}>
        <View style={styles.texts}>
          <Text accessibilityRole="header" numberOfLines={1} style={styles.title}>
            {title ? t[title] : tabName}
          </Text>
          {subtitle ? (
            <Text numberOfLines={2} style={styles.subtitle}>
              {subtitle}
            </Text>
          ) : null}
        </View>
        {right ? <View style={styles.right}>{right}</View> : null}
      </View>
    </TabHeaderHost>
  );
}

/** A tab's screen calls it to put its own subtitle and buttons into the tab's header. */
export function useTabScreenHeader(tabName: string, { subtitle, right }: HeaderContent): void {
  const navigation = useNavigation();
  // A layout effect, so the options are set before the screen is painted. Callers should keep the
  // right-hand element stable between renders: a new one each time sets the options again.
  useLayoutEffect(() => {
    navigation.setOptions({
      header: () => <TabScreenHeader tabName={tabName} subtitle={subtitle} right={right} />,
    });
  }, [navigation, tabName, subtitle, right]);
}

const styles = StyleSheet.create({
  bar: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    paddingVertical: Space[1.5],
    paddingHorizontal: Space[4],
    borderBottomWidth: StyleSheet.hairlineWidth,
    backgroundColor: Colors.surface,
    borderColor: Colors.border,
  },
  texts: { flex: 1 },
  title: { fontSize: 17, lineHeight: 23, fontWeight: '800', color: Colors.textPrimary },
  subtitle: { fontSize: 12, lineHeight: 17, fontWeight: '600', color: Colors.textSecondary },
  right: { flexShrink: 0 },
});
