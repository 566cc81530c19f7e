/*
 * Draws a whole legal document as one page: a header with a back arrow, an opening line with an
 * icon, a card with the sections, and a bar with a button at the bottom. The visible texts come in
 * as props, so the screen doesn't know which document it shows. Arrow and button do the same: both
 * go back. A section shows either its own body or, through `Points`, the list that belongs to the
 * document.
 */
import { useNavigation } from '@react-navigation/native';
import { useLayoutEffect } from 'react';
import { Pressable, ScrollView, StatusBar, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Icon, type IconName } from '@/components/Icon';
import { AuthPremiumPrimaryButton } from '@/screens/auth/kit/AuthPremiumPrimaryButton';
import { AuthFont, faceFor, AuthPremiumColors as palette } from '@/screens/auth/kit/palette';
import { Brand, Space } from '@/theme';

export interface LegalSection {
  /**
   * Is also the React key, so two sections of a document must not have the same title.
   */
  title: string;
  /**
   * Ignored when `bullets` is set. With neither, the section is its title alone.
   */
  body?: string;
  /** Shows the document's points instead of a body. */
  bullets?: boolean;
}

interface Props {
  title: string;
  heroIcon: IconName;
  heroLine: string;
  updatedLabel: string;
  sections: readonly LegalSection[];
  /**
   * Stands above the points. Left out, the points begin right below the section's title.
   */
  bulletIntro?: string;
  /**
   * One list for the whole document: two sections with `bullets` would show the same points. Each
   * text is a React key, so no point may come twice.
   */
  bulletPoints?: readonly string[];
  continueLabel: string;
}

/** Splits a text into its lines, each of which is a point. */
export const pointsOf = (text: string): string[] =>
  text
    .split('\n')
    .map((line) => line.trim())
    .filter(Boolean);

export function LegalDocumentScreen({ title, heroIcon, heroLine, ...document }: Props) {
  // The empty default lets a section with `bullets` be drawn without points.
  const { updatedLabel, sections, bulletIntro, bulletPoints = [], continueLabel } = document;
  const navigation = useNavigation();
  const insets = useSafeAreaInsets();
  // The navigators that show this screen may draw a header of their own. It has one already.
  useLayoutEffect(() => navigation.setOptions({ headerShown: false }), [navigation]);

  // The empty view after the title is as wide as the back button, 56, so the title stays in the
  // middle of the header. At the bottom the larger of the inset and `Space[4]` counts: on a device
  // without an inset the button still keeps its distance from the edge.
  return (
    <View style={styles.screen}>
      <StatusBar barStyle="light-content" />
      <View style={[styles.header, { paddingTop: insets.top }]}>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Back"
          onPress={() => navigation.goBack()}
          style={({ pressed }) => [styles.back, pressed && styles.pressed]}
        >
          <Icon name="arrow-back" color={Brand.surface} />
        </Pressable>
        <Text
          accessibilityRole="header"
          numberOfLines={1}
          style={[styles.headerTitle, faceFor(title, 'bold')]}
        >
          {title}
        </Text>
        <View style={styles.back} />
      </View>

      <ScrollView contentContainerStyle={styles.content}>
        <View style={styles.hero}>
          <View style={styles.badge}>
            <Icon name={heroIcon} color={palette.primary} />
          </View>
          <Text style={[styles.heroLine, faceFor(heroLine, 'medium')]}>{heroLine}</Text>
        </View>
        <View style={styles.card}>
          <Text style={styles.updated}>{updatedLabel}</Text>
          {sections.map((section) => (
            <View key={section.title} style={styles.section}>
              <Text accessibilityRole="header" style={[styles.sectionTitle, faceFor(section.title, 'bold')]}>
                {section.title}
              </Text>
              {section.bullets ? (
                <Points intro={bulletIntro} points={bulletPoints} />
              ) : (
                section.body && <Text style={styles.body}>{section.body}</Text>
              )}
            </View>
          ))}
        </View>
      </ScrollView>

      <View style={[styles.bottomBar, { paddingBottom: Math.max(insets.bottom, Space[4]) }]}>
        <View style={styles.bottomColumn}>
          <AuthPremiumPrimaryButton label={continueLabel} onPress={() => navigation.goBack()} />
        </View>
      </View>
    </View>
  );
}

/**
 * Puts a dot and a text side by side for each point; `pointText` takes the remaining width, so a
 * long point wraps beside its dot and not below it.
 */
function Points({ intro, points }: { intro?: string; points: readonly string[] }) {
  return (
    <>
      {intro ? <Text style={styles.body}>{intro}</Text> : null}
      {points.map((point) => (
        <View key={point} style={styles.point}>
          <View style={styles.dot} />
          <Text style={[styles.body, styles.pointText]}>{point}</Text>
        </View>
      ))}
    </>
  );
}

/**
 * Fills a narrow screen and stays centred at 720 on a wide one.
 */
const column = { width: '100%', maxWidth: 720, alignSelf: 'center' } as const;

/**
 * `content` has its side padding within the 720, while the bottom bar pads outside its column, so
 * `bottomColumn` is narrowed to 688. The dot's top margin of 9 puts it near the middle of the
 * first line: (23 - 6) / 2 = 8.5. The negative margin of `updated` takes back part of the card's
 * gap.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: palette.pageBg },
  header: { flexDirection: 'row', alignItems: 'center', backgroundColor: Brand.primary },
  back: { width: 56, height: 56, alignItems: 'center', justifyContent: 'center' },
  pressed: { opacity: 0.7 },
  headerTitle: {
    flex: 1,
    textAlign: 'center',
    fontSize: 18,
    color: Brand.surface,
  },
  content: { ...column, gap: Space[4], padding: Space[4], paddingBottom: Space[8] },
  hero: { flexDirection: 'row', alignItems: 'center', gap: Space[4], paddingVertical: Space[1] },
  badge: {
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 24,
    backgroundColor: Brand.primaryLight,
  },
  heroLine: { flex: 1, fontSize: 16, lineHeight: 23, color: palette.heading },
  card: {
    gap: Space[6],
    padding: Space[5],
    borderWidth: 1,
    borderRadius: 20,
    borderColor: palette.cardBorder,
    backgroundColor: palette.cardSurface,
  },
  updated: { marginBottom: -Space[2], fontFamily: AuthFont.medium, fontSize: 13, color: palette.bodyMuted },
  section: { gap: Space[2] },
  sectionTitle: { fontSize: 17, lineHeight: 24, color: palette.heading },
  body: { fontFamily: AuthFont.regular, fontSize: 15, lineHeight: 23, color: palette.bodyStrong },
  point: { flexDirection: 'row', gap: Space[3] },
  dot: { width: 6, height: 6, marginTop: 9, borderRadius: 3, backgroundColor: palette.primary },
  pointText: { flex: 1 },
  bottomBar: {
    paddingTop: Space[3],
    paddingHorizontal: Space[4],
    borderTopWidth: 1,
    borderColor: palette.hairline,
    backgroundColor: palette.pageBgLift,
  },
  bottomColumn: { ...column, maxWidth: 688 },
});
