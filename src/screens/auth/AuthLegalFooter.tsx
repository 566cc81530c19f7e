/*
 * Shows the links to the terms, the privacy policy and the WhatsApp help below the sign-in and
 * registration forms. The links are drawn from one list, in which each entry brings its own
 * action.
 */
import type { NavigationProp } from '@react-navigation/native';
import { Text, View } from 'react-native';
import { LEGAL_URLS } from '@/domain/support/contacts';
import { useTranslation } from '@/i18n';
import { links } from '@/platform/links';
import type { AuthStackParamList } from '@/screens/routes';
import { AuthTextLink } from './kit/AuthTextLink';
import { authStyles } from './kit/authStyles';
import { useAuthPremiumTheme } from './kit/palette';
import { openWhatsAppHelp } from './whatsappHelp';

export function AuthLegalFooter({ navigation }: { navigation: NavigationProp<AuthStackParamList> }) {
  const { primary, bodyMuted } = useAuthPremiumTheme();
  const { t } = useTranslation();

  // The web page comes first. If it can't be opened, the rejected promise leads to the app's own
  // screen with the same text, so the user gets to read it either way.
  const openPage = (url: string, screen: 'TermsOfService' | 'PrivacyPolicy') =>
    links.open(url).catch(() => navigation.navigate(screen));

  // `label` is the short text on the screen and also the React key, so it must differ between
  // entries. `name` is what a screen reader says, since "Help" alone tells too little.
  const entries = [
    { label: 'Terms', name: 'Terms of Service', open: () => openPage(LEGAL_URLS.terms, 'TermsOfService') },
    { label: 'Privacy', name: 'Privacy Policy', open: () => openPage(LEGAL_URLS.privacy, 'PrivacyPolicy') },
    { label: 'Help', name: 'Need help on WhatsApp', open: () => openWhatsAppHelp(t) },
  ];
  // The dot stands before each entry but the first, and is hidden from screen readers because it
  // only separates.
  return (
    <View style={authStyles.legalFooter}>
      {entries.map(({ label, name, open }, index) => (
        <View key={label} style={authStyles.legalFooter}>
          {index > 0 && (
            <Text
              aria-hidden
              importantForAccessibility="no"
              style={[authStyles.legalFooterDot, { color: bodyMuted }]}
            >
              •
            </Text>
          )}
          <AuthTextLink
            label={label}
            accessibilityLabel={name}
            onPress={open}
            style={authStyles.legalFooterHit}
            textStyle={[authStyles.legalFooterLink, { color: primary }]}
          />
        </View>
      ))}
    </View>
  );
}
