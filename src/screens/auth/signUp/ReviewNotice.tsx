/*
 * Shows a title, a text and a link for dismissing them. It has no state of its own, so it stays
 * until the caller stops rendering it.
 */
import { Text, View } from 'react-native';
import { AuthTextLink } from '@/screens/auth/kit/AuthTextLink';
import { authStyles, DEFAULT_REGISTRATION_REVIEW_MESSAGE } from '@/screens/auth/kit/authStyles';

interface Props {
  message: string | undefined;
  onDismiss: () => void;
}

/** Tells somebody who has just registered why they can't sign in yet. */
export function ReviewNotice({ message, onDismiss }: Props) {
  // A message that is missing, empty or made of blanks gives way to the default, because || treats
  // an empty string like undefined.
  return (
    <View style={authStyles.reviewNotice}>
      <Text style={authStyles.reviewNoticeTitle}>Your account is under review</Text>
      <Text style={authStyles.reviewNoticeBody}>
        {message?.trim() || DEFAULT_REGISTRATION_REVIEW_MESSAGE}
      </Text>
      <AuthTextLink
        label="Got it"
        onPress={onDismiss}
        style={authStyles.reviewNoticeDismiss}
        textStyle={authStyles.reviewNoticeDismissText}
      />
    </View>
  );
}
