import { Component, type ErrorInfo, type ReactNode } from 'react';
import { ScrollView, StyleSheet, Text } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { SUPPORT_EMAIL } from '@/domain/support/contacts';
import { crash } from '@/platform/crash';
import { Colors, Space, Type } from '@/theme';

interface Props {
  /** Names the guarded part of the app in the crash report. */
  surface: string;
  /** For a part that the app can do without: if it fails, nothing is shown in its place. */
  isExtra?: boolean;
  children: ReactNode;
}

/**
 * Shows an error page when its children fail while they are drawn. At the app's root the providers of language and
 * theme are inside of it, so the page is in English and has fixed colours.
 */
export class AppErrorBoundary extends Component<Props, { failed: boolean }> {
  override state = { failed: false };

  static getDerivedStateFromError() {
    return { failed: true };
  }

  override componentDidCatch(error: Error, { componentStack }: ErrorInfo) {
    crash.exception(error, { componentStack, surface: this.props.surface });
  }

  override render() {
    if (!this.state.failed) return this.props.children;
    if (this.props.isExtra) return null;
    return (
      <ScrollView style={styles.screen} contentContainerStyle={styles.content}>
        <Icon name="alert-circle-outline" size={56} color={Colors.primary} />
        <Text accessibilityRole="header" style={styles.title}>
          Something went wrong
        </Text>
        <Text style={styles.text}>
          TAVOLEX hit an unexpected error. You can try again or restart the app. If this keeps happening,
          contact {SUPPORT_EMAIL}.
        </Text>
        <Button label="Try again" size="lg" fullWidth onPress={() => this.setState({ failed: false })} />
      </ScrollView>
    );
  }
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: Colors.background },
  content: {
    flexGrow: 1,
    justifyContent: 'center',
    alignItems: 'center',
    alignSelf: 'center',
    width: '100%',
    maxWidth: 440,
    padding: Space[6],
    gap: Space[3],
  },
  title: { ...Type.h1, textAlign: 'center', color: Colors.textPrimary },
  text: { ...Type.bodyLg, textAlign: 'center', color: Colors.textMutedStrong, marginBottom: Space[3] },
});
