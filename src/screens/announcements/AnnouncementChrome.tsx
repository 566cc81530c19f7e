/*
 * Draws the content that the announcement views share, leaving frame, position and motion to the
 * view around it. It keeps no state: everything shown comes from the announcement, and both
 * buttons only call back to the owner.
 */
import { Image, Pressable, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import type { Announcement } from '@/domain/announcements/announcements';
import { useTranslation } from '@/i18n';
import { BorderRadius, Colors, FontWeight, Layout, Space, Type } from '@/theme';

export interface AnnouncementViewProps {
  announcement: Announcement;
  onDismiss: () => void;
  /**
   * Pressing the main button runs this alone and not `onDismiss`, so an announcement that should
   * also close has to be closed in here.
   */
  onCtaPress: () => void;
}

interface Props extends AnnouncementViewProps {
  /**
   * Makes the picture 96 high instead of 200 and gives the title a smaller style and two lines
   * instead of three.
   */
  compactImage?: boolean;
}

/** An announcement's picture, words and buttons, as its card and its full screen show them. */
export function AnnouncementChrome({ announcement, compactImage = false, onDismiss, onCtaPress }: Props) {
  // An empty text counts like a missing one: without `imageUrl` or `subtitle` that element is left
  // out, while `tagLabel` and `ctaText` fall back to "UPDATE" and "OK". The title has no fallback.
  const { imageUrl, tagLabel, tagColor, title, subtitle, ctaText } = announcement;
  const { t } = useTranslation();
  // Trimmed before the fallback, so a colour of nothing but spaces also gives the primary one, and
  // " red " becomes "red". Tint and label both use the result.
  const tag = tagColor?.trim() || Colors.primary;
  return (
    <View style={styles.content}>
      {imageUrl ? (
        <Image source={{ uri: imageUrl }} style={[styles.image, { height: compactImage ? 96 : 200 }]} />
      ) : null}
      <View style={styles.tag}>
        {/* The faint background is a view of its own with an opacity: the server sends colours in any notation, so no
            alpha value can be added to them. */}
        <View style={[styles.tagTint, { backgroundColor: tag }]} />
        <Text style={[styles.tagLabel, { color: tag }]}>{(tagLabel || 'Update').toUpperCase()}</Text>
      </View>
      <Text
        accessibilityRole="header"
        numberOfLines={compactImage ? 2 : 3}
        style={compactImage ? styles.smallTitle : styles.title}
      >
        {title}
      </Text>
      {subtitle ? (
        <Text numberOfLines={2} style={styles.subtitle}>
          {subtitle}
        </Text>
      ) : null}
      <View style={styles.buttons}>
        <Button label={ctaText || 'OK'} onPress={onCtaPress} fullWidth />
        <Pressable accessibilityRole="button" onPress={onDismiss} style={styles.later}>
          <Text style={styles.laterText}>{t.announcementMaybeLater}</Text>
        </Pressable>
      </View>
    </View>
  );
}

/**
 * The tint's opacity is 34 / 255, about 0.13. It belongs to the tint alone, since on `tag` it
 * would fade the label too. The tint fills the tag, whose `overflow: 'hidden'` cuts it to the
 * rounded corners. The picture's height is missing here because it depends on `compactImage`.
 */
const styles = StyleSheet.create({
  content: { gap: Space[2] },
  image: { width: '100%', marginBottom: Space[1], borderRadius: BorderRadius.lg, resizeMode: 'cover' },
  tag: {
    alignSelf: 'flex-start',
    paddingHorizontal: Space[2.5],
    paddingVertical: Space[1],
    borderRadius: BorderRadius.sm,
    overflow: 'hidden',
  },
  tagTint: { ...StyleSheet.absoluteFill, opacity: 0x22 / 0xff },
  tagLabel: { ...Type.caption, fontWeight: FontWeight.bold, letterSpacing: 0.6 },
  title: { ...Type.h1, color: Colors.textPrimary },
  smallTitle: { ...Type.h3, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  subtitle: { ...Type.body, color: Colors.textMutedStrong },
  buttons: { marginTop: Space[1] },
  later: { minHeight: Layout.minTapTarget, alignItems: 'center', justifyContent: 'center' },
  laterText: { ...Type.label, color: Colors.textSecondary },
});
