/*
 * Draws the refusal: a heading made from `title`, a hint and a button that leads back to 'Main'.
 * It checks no rights itself, so whoever mounts it has already decided.
 */
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { formatMsg, useTranslation } from '@/i18n';
import { Colors, FontSize, FontWeight, Space, Type } from '@/theme';

export interface AccessDeniedProps {
  /**
   * Asks only for the one call that the button makes, so a screen can pass its own navigation
   * object. With `pop: true` the stack goes back to the 'Main' that is already there instead of
   * putting a second one on top.
   */
  navigation: { navigate(route: 'Main', params: undefined, options: { pop: true }): void };
  /** The name of the screen, or a whole sentence on who may open it. */
  title: string;
}

/** Stands in place of a screen for owners and administrators when somebody else opens it. */
export function AccessDeniedAdmin({ navigation, title }: AccessDeniedProps) {
  const { t } = useTranslation();
  // A full stop or the Hindi danda at the end marks a whole sentence, which is shown as it is.
  // 'Only owners may open this.' stays unchanged, while 'Reports' is set into
  // `t.accessDeniedLine`. A sentence without its final mark would be taken for a name.
  const isSentence = /[.।]$/.test(title.trim());
  return (
    <View style={styles.screen}>
      <Text accessibilityRole="header" style={styles.heading}>
        {isSentence ? title : formatMsg(t.accessDeniedLine, { title })}
      </Text>
      <Text style={styles.hint}>{t.accessDeniedHint}</Text>
      <Pressable
        accessibilityRole="button"
        onPress={() => navigation.navigate('Main', undefined, { pop: true })}
        style={({ pressed }) => [
          styles.button,
          { backgroundColor: pressed ? Colors.primaryPressed : Colors.primary },
        ]}
      >
        <Text style={styles.label}>{t.backToBilling}</Text>
      </Pressable>
    </View>
  );
}

/**
 * The button fills a narrow screen but grows no wider than 400, and stays centred.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, justifyContent: 'center', padding: Space[5], backgroundColor: Colors.backgroundAlt },
  heading: {
    ...Type.h3,
    fontWeight: FontWeight.bold,
    textAlign: 'center',
    marginBottom: Space[2],
    color: Colors.textPrimary,
  },
  hint: { ...Type.body, textAlign: 'center', marginBottom: Space[5], color: Colors.textMutedStrong },
  button: {
    alignSelf: 'center',
    width: '100%',
    maxWidth: 400,
    alignItems: 'center',
    padding: Space[4],
    borderRadius: 12,
  },
  label: {
    fontSize: FontSize.lg,
    fontWeight: FontWeight.bold,
    textAlign: 'center',
    color: Colors.textInverse,
  },
});
