import { Pressable, StyleSheet, Text, View } from 'react-native';
import { formatMsg, useTranslation } from '@/i18n';
import { FontSize, FontWeight, Space, Type, useThemeColors } from '@/theme';

export interface AccessDeniedProps {
  navigation: { navigate(route: 'Main', params: undefined, options: { pop: true }): void };
  /** The name of the screen, or a whole sentence on who may open it. */
  title: string;
}

/** What a screen for owners and administrators shows to others. */
export function AccessDeniedAdmin({ navigation, title }: AccessDeniedProps) {
  const colors = useThemeColors();
  const { t } = useTranslation();
  const isSentence = /[.।]$/.test(title.trim());
  return (
    <View style={[styles.screen, { backgroundColor: colors.backgroundAlt }]}>
      <Text accessibilityRole="header" style={[styles.heading, { color: colors.textPrimary }]}>
        {isSentence ? title : formatMsg(t.accessDeniedLine, { title })}
      </Text>
      <Text style={[styles.hint, { color: colors.textMutedStrong }]}>{t.accessDeniedHint}</Text>
      <Pressable
        accessibilityRole="button"
        onPress={() => navigation.navigate('Main', undefined, { pop: true })}
        style={({ pressed }) => [
          styles.button,
          { backgroundColor: pressed ? colors.primaryPressed : colors.primary },
        ]}
      >
        <Text style={[styles.label, { color: colors.textInverse }]}>{t.backToBilling}</Text>
      </Pressable>
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'center', padding: Space[5] },
  heading: { ...Type.h3, fontWeight: FontWeight.bold, textAlign: 'center', marginBottom: Space[2] },
  hint: { ...Type.body, textAlign: 'center', marginBottom: Space[5] },
  button: {
    alignSelf: 'center',
    width: '100%',
    maxWidth: 400,
    alignItems: 'center',
    padding: Space[4],
    borderRadius: 12,
  },
  label: { fontSize: FontSize.lg, fontWeight: FontWeight.bold, textAlign: 'center' },
});
