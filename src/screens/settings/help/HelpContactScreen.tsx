/*
 * Shows the ways to reach support: quick actions for chat, call and e-mail, a shortcut to the
 * printer settings, a card for each department, and common questions. Chat and call first let the
 * user choose a support line and then hand its number to the contact functions; the department
 * cards bring their own number and skip that choice. The only state kept here is which question is
 * open.
 */
import { useNavigation } from '@react-navigation/native';
import { useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import { ListCard } from '@/components/ListCard';
import { Page } from '@/components/Page';
import { Pill } from '@/components/Pill';
import { SectionTitle } from '@/components/SectionTitle';
import { chooseSupportLine, supportNumbers } from '@/domain/support/chooseLine';
import { SUPPORT_DEPARTMENTS, SUPPORT_EMAIL, SUPPORT_HERO_LINES } from '@/domain/support/contacts';
import { useTranslation } from '@/i18n';
import { triggerHaptic } from '@/platform/triggerHaptic';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';
import { callSupport, emailSupport, writeToSupport } from './contactSupport';
import { FAQItem } from './FAQItem';
import { SupportDepartmentCard } from './SupportDepartmentCard';

export function HelpContactScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  // Holds the text of the open question, or null when all are closed. One value for the whole list
  // means that opening a question closes the one before.
  const [openQuestion, setOpenQuestion] = useState<string | null>(null);
  const numbers = supportNumbers();
  // Built from the translations on each render. The question's text is also its key and its mark
  // for being open, so two questions with the same wording would open together.
  const questions = [
    [t.faq1Q, t.faq1A],
    [t.faq2Q, t.faq2A],
    [t.faq3Q, t.faq3A],
    [t.faq4Q, t.faq4A],
    [t.faq5Q, t.faq5A],
    [t.faq6Q, t.faq6A],
  ] as const;

  // Shared by chat and call, which differ only in the title of the choice and in what is done with
  // the number. Only the number is passed on, so a chat begun here names no topic, unlike one from
  // a department card.
  const withLine = async (title: string, act: (e164: string) => Promise<void>) => {
    // With exactly one line there is no haptic tick from here; with several, or with none, there
    // is.
    if (SUPPORT_HERO_LINES.length !== 1) void triggerHaptic('light');
    const line = await chooseSupportLine(title, t.cancel);
    // Without a chosen line nothing is opened and nothing is said.
    if (line) await act(line.e164);
  };

  // Pressing the open question sets the state back to null, so the same press opens and closes.
  // The contact handlers drop their promises with `void`, as nothing on this screen waits for a
  // call, chat or e-mail to begin.
  return (
    <Page>
      <View style={styles.hero}>
        <Pill label="Tavolex Support" look={{ bg: Colors.surface, fg: Colors.primaryPressed }} />
        <Text accessibilityRole="header" style={styles.title}>
          {t.helpHeroTitle}
        </Text>
        <Text style={styles.text}>{t.helpHeroSubtitle}</Text>
      </View>
      <SectionTitle>{t.helpQuickActions}</SectionTitle>
      <ListCard
        icon="logo-whatsapp"
        iconColor={Colors.success}
        title={t.helpWhatsappHero}
        meta={`${numbers}\n${t.helpWhatsappHeroSub}`}
        onPress={() => void withLine(t.helpWhatsappHero, writeToSupport)}
      />
      <ListCard
        icon="call-outline"
        title={t.helpCallHero}
        meta={`${numbers}\n${t.helpCallHeroSub}`}
        onPress={() => void withLine(t.helpCallHero, callSupport)}
      />
      <ListCard
        icon="mail-outline"
        title={t.helpEmailUs}
        meta={`${SUPPORT_EMAIL}\n${t.helpEmailSub}`}
        onPress={() => void emailSupport()}
      />
      <ListCard
        icon="print-outline"
        iconColor={Colors.warning}
        title={t.helpPrinterShortcut}
        meta={t.helpPrinterShortcutSub}
        onPress={() => {
          void triggerHaptic('light');
          navigation.navigate('BillingPrintingSettings');
        }}
      />
      <SectionTitle>{t.helpDepartments}</SectionTitle>
      {SUPPORT_DEPARTMENTS.map((department) => (
        <SupportDepartmentCard key={department.id} department={department} />
      ))}
      <SectionTitle>{t.faqTitle}</SectionTitle>
      {questions.map(([question, answer]) => (
        <FAQItem
          key={question}
          question={question}
          answer={answer}
          isOpen={question === openQuestion}
          onPress={() => setOpenQuestion(question === openQuestion ? null : question)}
        />
      ))}
    </Page>
  );
}

const styles = StyleSheet.create({
  hero: {
    alignItems: 'flex-start',
    gap: Space[2],
    padding: Space[5],
    borderRadius: BorderRadius.xl,
    backgroundColor: Colors.primarySubtle,
  },
  title: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  text: { ...Type.body, color: Colors.textMutedStrong },
});
