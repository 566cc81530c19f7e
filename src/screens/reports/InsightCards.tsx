/*
 * Lists finished insight cards under one heading and draws nothing, not even the heading, when
 * there are none. The texts of the cards are shown as they come, and just the heading is
 * translated here.
 */
import { StyleSheet, Text, View } from 'react-native';
import { useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontSize, FontWeight, Space, Type } from '@/theme';
import type { InsightCard } from './insights';
import { Section } from './Section';

/**
 * The title is also the React key, so two cards in one list must not share it. A card with an
 * empty body leaves that text out, so no gap remains under its title.
 */
export function InsightCards({ cards }: { cards: readonly InsightCard[] }) {
  const { t } = useTranslation();
  if (cards.length === 0) return null;
  return (
    <Section icon="bulb-outline" title={t.reportInsightsTitle} lede={t.reportInsightsLede}>
      {cards.map(({ icon, title, body }) => (
        <View key={title} style={styles.card}>
          <Text style={styles.icon}>{icon}</Text>
          <View style={styles.texts}>
            <Text style={styles.title}>{title}</Text>
            {body ? <Text style={styles.body}>{body}</Text> : null}
          </View>
        </View>
      ))}
    </Section>
  );
}

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    gap: Space[3],
    padding: Space[3],
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.background,
  },
  icon: { fontSize: FontSize.xl },
  texts: { flex: 1, gap: Space[0.5] },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  body: { ...Type.label, fontWeight: FontWeight.regular, color: Colors.textSecondary },
});
