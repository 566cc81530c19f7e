/*
 * Sets a question and a text link side by side in one centred row that may wrap; both texts and
 * the action come from the caller.
 */
import { Text, View } from 'react-native';
import { AuthTextLink } from './AuthTextLink';
import { authStyles } from './authStyles';

interface Props {
  question: string;
  answer: string;
  onPress: () => void;
}

/** Leads from the sign-in to the registration and back. */
export function SwitchLine({ question, answer, onPress }: Props) {
  return (
    <View style={authStyles.switchAuthRow}>
      <Text style={authStyles.switchAuthText}>{question}</Text>
      <AuthTextLink label={answer} onPress={onPress} textStyle={authStyles.switchAuthLink} />
    </View>
  );
}
