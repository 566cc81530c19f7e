import { Text, View } from 'react-native';
import { AuthTextLink } from '@/screens/auth/kit/AuthTextLink';
import { createAuthPremiumStyles, DEFAULT_REGISTRATION_REVIEW_MESSAGE } from '@/screens/auth/kit/authStyles';
import { useThemeColors } from '@/theme';

interface Props {
  message: string | undefined;
  onDismiss: () => void;
}

/** Tells somebody who has just registered why they can't sign in yet. */
export function ReviewNotice({ message, onDismiss }: Props) {
  const styles = createAuthPremiumStyles(useThemeColors());
  return (
    <View style={styles.reviewNotice}>
      <Text style={styles.reviewNoticeTitle}>Your account is under review</Text>
      <Text style={styles.reviewNoticeBody}>{message?.trim() || DEFAULT_REGISTRATION_REVIEW_MESSAGE}</Text>
      <AuthTextLink
        label="Got it"
        onPress={onDismiss}
        style={styles.reviewNoticeDismiss}
        textStyle={styles.reviewNoticeDismissText}
      />
    </View>
  );
}
