/*
 * Lets the user choose between English and Hindi. A press passes the choice to `setLanguage` and
 * reports in a toast whether it was stored.
 */
import { StyleSheet, Text, View } from 'react-native';
import { FieldRow } from '@/components/FieldRow';
import { OptionRow } from '@/components/OptionRow';
import { SectionTitle } from '@/components/SectionTitle';
import { showToastDone, showToastFailure } from '@/domain/notifications/toastStore';
import { type AppLanguage, translations, useLanguage } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { Colors, Space, Type } from '@/theme';

export function LanguageChoice() {
  const { t, language, setLanguage } = useLanguage();
  const choose = async (next: AppLanguage) => {
    // Pressing the selected language does nothing, not even a vibration.
    if (next === language) return;
    void triggerHaptic('medium');
    // `t` still belongs to the language of the render in which the press happened. The success
    // message is therefore taken from the table of the new language.
    if (await setLanguage(next)) showToastDone({ title: translations[next].languageChanged });
    else showToastFailure({ title: t.languageNotStored });
  };
  return (
    <View style={styles.section}>
      <SectionTitle>{t.language}</SectionTitle>
      <Text style={styles.hint}>{t.languageSubtitle}</Text>
      <FieldRow>
        {(['en', 'hi'] as const).map((each) => (
          <OptionRow
            key={each}
            label={each === 'en' ? t.english : t.hindi}
            selected={each === language}
            onPress={() => choose(each)}
          />
        ))}
      </FieldRow>
    </View>
  );
}

const styles = StyleSheet.create({
  section: { gap: Space[2] },
  hint: { ...Type.body, color: Colors.textSecondary },
});
