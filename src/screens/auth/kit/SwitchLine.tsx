import { Text, View } from 'react-native';
import { useThemeColors } from '@/theme';
import { AuthTextLink } from './AuthTextLink';
import { createAuthPremiumStyles } from './authStyles';

interface Props {
  question: string;
  answer: string;
  onPress: () => void;
}

/** The way to the other face of the screen. */
export function SwitchLine({ question, answer, onPress }: Props) {
  const styles = createAuthPremiumStyles(useThemeColors());
  return (
    <View style={styles.switchAuthRow}>
      <Text style={styles.switchAuthText}>{question}</Text>
      <AuthTextLink label={answer} onPress={onPress} textStyle={styles.switchAuthLink} />
    </View>
  );
}
