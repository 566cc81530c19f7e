/*
 * Draws the progress of a registration as a thin bar with a line of text below it. The step passed
 * in decides the bar's width, the text and what a screen reader says.
 */
import { StyleSheet, Text, View } from 'react-native';
import { AuthFont, AuthPremiumColors } from '@/screens/auth/kit/palette';

export type SignupStep = 1 | 2 | 3 | 4;

const labels = ['Restaurant', 'Mobile', 'Details', 'Password'];

export function OnboardingStepper({ step }: { step: SignupStep }) {
  // Steps count from 1 and the list from 0: step 3 reads "Details" and fills 3 / 4 = 75% of the
  // track.
  const label = labels[step - 1];
  const total = labels.length;
  return (
    <View
      accessible
      accessibilityRole="header"
      accessibilityLabel={`Signup step ${step} of ${total}, ${label}`}
      style={styles.stepper}
    >
      <View style={styles.track}>
        <View style={[styles.fill, { width: `${(step / total) * 100}%` }]} />
      </View>
      <Text style={styles.line}>
        Step {step} of {total} · {label}
      </Text>
    </View>
  );
}

const styles = StyleSheet.create({
  stepper: { gap: 8, marginBottom: 16 },
  track: { height: 3, borderRadius: 2, overflow: 'hidden', backgroundColor: AuthPremiumColors.hairline },
  fill: { height: 3, borderRadius: 2, backgroundColor: AuthPremiumColors.primary },
  line: { fontFamily: AuthFont.medium, fontSize: 13, color: AuthPremiumColors.bodyMuted },
});
