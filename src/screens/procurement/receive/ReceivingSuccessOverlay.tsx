/*
 * Covers the screen with a card that tells of a finished save and offers a single way on. Texts
 * and action are supplied by the parent, which also decides when the layer is mounted.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { AppIllustration } from '@/components/illustrations/AppIllustration';
import { ModalLayer } from '@/components/ModalLayer';
import { BorderRadius, Colors, FontWeight, Space, Type } from '@/theme';

interface Props {
  title: string;
  subtitle: string;
  actionLabel: string;
  /**
   * Runs on the button and also when the layer is asked to close, so leaving in either way has the
   * same result. The overlay doesn't hide itself: the action has to navigate away or make the
   * parent stop drawing it.
   */
  onAction: () => void;
}

/**
 * The title is used twice, as the visible heading and as the name of the whole layer for a screen
 * reader.
 */
export const ReceivingSuccessOverlay = ({ title, subtitle, actionLabel, onAction }: Props) => (
  <ModalLayer fades onRequestClose={onAction} accessibilityLabel={title}>
    <View style={styles.backdrop}>
      <View style={styles.card}>
        <AppIllustration scene="empty-inventory" size={120} />
        <Text accessibilityRole="header" style={styles.title}>
          {title}
        </Text>
        <Text style={styles.subtitle}>{subtitle}</Text>
        <Button label={actionLabel} style={styles.button} onPress={onAction} />
      </View>
    </View>
  </ModalLayer>
);

/**
 * The card fills the padded width of a narrow window and stops growing at 360 points on a wider
 * one.
 */
const styles = StyleSheet.create({
  backdrop: {
    flex: 1,
    alignItems: 'center',
    justifyContent: 'center',
    padding: Space[6],
    backgroundColor: Colors.overlay,
  },
  card: {
    width: '100%',
    maxWidth: 360,
    alignItems: 'center',
    gap: Space[3],
    padding: Space[6],
    borderRadius: BorderRadius.xl,
    backgroundColor: Colors.surface,
  },
  title: { ...Type.h3, fontWeight: FontWeight.bold, textAlign: 'center', color: Colors.textPrimary },
  subtitle: { ...Type.body, textAlign: 'center', color: Colors.textSecondary },
  button: { minWidth: 160 },
});
