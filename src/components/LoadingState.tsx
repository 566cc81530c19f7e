import { ActivityIndicator, type StyleProp, StyleSheet, Text, View, type ViewStyle } from 'react-native';
import { Colors } from '@/theme';
import type { IllustrationSceneKey } from './illustrations';
import { AppIllustration } from './illustrations/AppIllustration';

interface Props {
  scene?: IllustrationSceneKey;
  title: string;
  subtitle?: string;
  compact?: boolean;
  /** Fills its container instead of standing in it as a card. */
  embedded?: boolean;
  animate?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function LoadingState({
  scene,
  title,
  subtitle,
  compact = false,
  embedded = false,
  animate = true,
  style,
}: Props) {
  return (
    <View
      accessible
      accessibilityRole="progressbar"
      accessibilityLabel={subtitle ? `${title}. ${subtitle}` : title}
      style={[
        styles.state,
        embedded ? styles.embedded : styles.card,
        {
          paddingHorizontal: embedded ? 8 : 22,
          paddingVertical: compact ? 14 : embedded ? 12 : 28,
          gap: compact ? 6 : 10,
        },
        style,
      ]}
    >
      {scene && (
        <AppIllustration
          scene={scene}
          size={compact ? 160 : 220}
          animate={animate}
          accessibilityLabel={title}
        />
      )}
      <ActivityIndicator
        color={Colors.primary}
        size={compact ? 'small' : 'large'}
        style={{ marginTop: compact ? 4 : 8 }}
      />
      <Text style={[styles.title, { fontSize: compact ? 14 : 15 }]}>{title}</Text>
      {subtitle ? <Text style={[styles.subtitle, { fontSize: compact ? 12 : 13 }]}>{subtitle}</Text> : null}
    </View>
  );
}

const styles = StyleSheet.create({
  state: { alignItems: 'center', alignSelf: 'center', width: '100%', maxWidth: 360 },
  embedded: { flexGrow: 1, justifyContent: 'center', minHeight: 220 },
  card: {
    borderRadius: 14,
    borderWidth: StyleSheet.hairlineWidth,
    backgroundColor: Colors.surface,
    borderColor: Colors.border,
  },
  title: { fontWeight: '800', textAlign: 'center', color: Colors.textPrimary },
  subtitle: { fontWeight: '600', lineHeight: 18, textAlign: 'center', color: Colors.textSecondary },
});
