import { HeaderHeightContext } from '@react-navigation/elements';
import { type ReactNode, useContext } from 'react';
import { KeyboardAvoidingView, RefreshControl, ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Colors, Layout, Space } from '@/theme';
import { usePull } from './usePull';

interface Props {
  /** Called when the page is pulled down. Return the promise of what it loads, as `refetch` does, for the spinner. */
  onRefresh?: () => unknown;
  /** Stays in view below the content, above the keyboard: the button that saves. */
  footer?: ReactNode;
  /** The greatest width of the content. */
  width?: number;
  children: ReactNode;
}

/** A screen that scrolls: a record, a form, settings, a report. */
export function Page({ onRefresh, footer, width = 640, children }: Props) {
  const { bottom } = useSafeAreaInsets();
  const pull = usePull(onRefresh ?? (() => undefined));
  const column = [styles.column, { maxWidth: width }];
  return (
    <AboveKeyboard>
      <ScrollView
        keyboardShouldPersistTaps="handled"
        refreshControl={onRefresh && <RefreshControl colors={[Colors.primary]} {...pull} />}
        contentContainerStyle={[column, styles.content, !footer && { paddingBottom: Space[6] + bottom }]}
      >
        {children}
      </ScrollView>
      {footer ? (
        <View style={[styles.bar, { paddingBottom: Math.max(bottom, Space[3]) }]}>
          <View style={[column, styles.footer]}>{footer}</View>
        </View>
      ) : null}
    </AboveKeyboard>
  );
}

/** Shrinks to the room above the keyboard. `KeyboardAvoidingView` doesn't know of the header above it. */
export function AboveKeyboard({ children }: { children: ReactNode }) {
  const headerHeight = useContext(HeaderHeightContext) ?? 0;
  return (
    <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={headerHeight} style={styles.screen}>
      {children}
    </KeyboardAvoidingView>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  column: { width: '100%', alignSelf: 'center' },
  content: { gap: Space[4], paddingHorizontal: Layout.screenPaddingH, paddingVertical: Space[4] },
  bar: {
    paddingTop: Space[3],
    borderTopWidth: Layout.divider,
    backgroundColor: Colors.surface,
    borderColor: Colors.border,
  },
  footer: { gap: Space[2], paddingHorizontal: Layout.screenPaddingH },
});
