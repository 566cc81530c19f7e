/*
 * Confirms a registration on a card that is marked as an alert and uses the entrance style of the
 * sign-in screens. Surface, border and text take their colours from the theme, while the disc and
 * its check mark have fixed greens.
 */
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { useEntrance } from '@/screens/auth/kit/AuthEntrySequence';
import { AuthFont, useAuthPremiumTheme } from '@/screens/auth/kit/palette';

/**
 * The name is trimmed for display; if nothing remains, the sentence starts with "Your restaurant
 * is registered."
 */
export function SignupSuccessCard({ restaurantName }: { restaurantName: string }) {
  // useEntrance below is a hook as well, although it is called inside the style list. An early
  // return placed between the two would change the order of hooks between renders.
  const { cardSurface, hairline, heading, body } = useAuthPremiumTheme();
  return (
    <Animated.View
      accessibilityRole="alert"
      style={[styles.card, { backgroundColor: cardSurface, borderColor: hairline }, useEntrance(0, 280, 0)]}
    >
      <View style={styles.disc}>
        <Icon name="checkmark" size={30} color="#22C55E" />
      </View>
      <Text style={[styles.title, { color: heading }]}>Account created</Text>
      <Text style={[styles.line, { color: body }]}>
        <Text style={[styles.name, { color: heading }]}>{restaurantName.trim() || 'Your restaurant'}</Text> is
        registered. You can sign in after approval.
      </Text>
    </Animated.View>
  );
}

/**
 * The disc's radius of 30 is half of its 60 point sides, which makes it a circle.
 */
const styles = StyleSheet.create({
  card: { alignItems: 'center', gap: 8, padding: 24, borderWidth: 1, borderRadius: 20 },
  disc: {
    width: 60,
    height: 60,
    marginBottom: 4,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 30,
    backgroundColor: '#DCFCE7',
  },
  title: { fontFamily: AuthFont.bold, fontSize: 20 },
  line: { fontFamily: AuthFont.regular, fontSize: 15, lineHeight: 22, textAlign: 'center' },
  name: { fontFamily: AuthFont.bold },
});
