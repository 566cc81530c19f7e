/*
 * Shows a dish's photo, or an invitation to add one, with links below to choose and remove it. It
 * keeps no state: the parent passes the address and hears of presses through callbacks. Whether
 * `imageUri` is set decides the look, the labels and whether removal is offered. While
 * `uploading`, the slot and the links are all disabled.
 */
import { ActivityIndicator, Pressable, StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { useTranslation } from '@/i18n';
import { Picture } from '@/platform/picture';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';

interface Props {
  /** An address from which the picture can be shown. */
  imageUri: string | null;
  /** Shows a spinner and takes no presses. */
  uploading?: boolean;
  /**
   * Called by the slot and by the first link alike, both to add a photo and to replace one.
   */
  onPick: () => void;
  /**
   * Can only be called while there is a picture, as the link for it is not rendered otherwise.
   */
  onRemove: () => void;
}

export function MenuItemImagePicker({ imageUri, uploading = false, onPick, onRemove }: Props) {
  const { t } = useTranslation();
  // The address is the picture's `key`, so a new photo mounts a new Picture and nothing kept by
  // the old one carries over. The cover with the spinner comes last in the slot, so it lies over
  // the photo and its badge.
  return (
    <View style={styles.column}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={imageUri ? t.menuChangePhoto : t.menuAddPhoto}
        disabled={uploading}
        onPress={onPick}
        style={({ pressed }) => [
          styles.slot,
          imageUri ? styles.filled : styles.empty,
          pressed && styles.pressed,
        ]}
      >
        {imageUri ? (
          <>
            <Picture key={imageUri} uri={imageUri} />
            <View style={styles.badge}>
              <Icon name="pencil" size={IconSize.sm} color={Colors.textInverse} />
            </View>
          </>
        ) : (
          <>
            <Icon name="camera-outline" size={IconSize.lg} color={Colors.primary} />
            <Text style={styles.title}>{t.menuAddPhoto}</Text>
            <Text style={styles.hint}>{t.menuItemPhotoHint}</Text>
          </>
        )}
        {uploading && (
          <View style={styles.cover}>
            <ActivityIndicator color={Colors.surface} />
          </View>
        )}
      </Pressable>
      <View style={styles.links}>
        <Link
          label={imageUri ? t.menuChangePhoto : t.menuChoosePhoto}
          disabled={uploading}
          onPress={onPick}
        />
        {imageUri && <Link label={t.menuRemovePhoto} disabled={uploading} onPress={onRemove} isDestructive />}
      </View>
    </View>
  );
}

interface LinkProps {
  label: string;
  disabled: boolean;
  isDestructive?: boolean;
  onPress: () => void;
}

/**
 * A text that acts as a button. The style array is in order of priority: `destructive` replaces
 * the link's colour, and `faint` only lowers the opacity, so a disabled remove link is still in
 * the error colour.
 */
const Link = ({ label, disabled, isDestructive = false, onPress }: LinkProps) => (
  <Pressable accessibilityRole="button" disabled={disabled} onPress={onPress} style={styles.link}>
    <Text style={[styles.linkText, isDestructive && styles.destructive, disabled && styles.faint]}>
      {label}
    </Text>
  </Pressable>
);

/**
 * `filled` and `empty` are laid over `slot`. An empty slot takes the full width with a dashed
 * border, while a filled one stops at 240 and takes its height from its width. `overflow:
 * 'hidden'` cuts the photo and the cover to the rounded corners. `badge` and `cover` are
 * positioned absolutely, so they take no room from the photo.
 */
const styles = StyleSheet.create({
  column: { alignItems: 'center', gap: Space[1] },
  slot: {
    width: '100%',
    minHeight: 168,
    alignItems: 'center',
    justifyContent: 'center',
    gap: Space[1],
    padding: Space[4],
    borderRadius: BorderRadius.lg,
    backgroundColor: Colors.surfaceMuted,
    overflow: 'hidden',
  },
  // Square, as the photos are.
  filled: { maxWidth: 240, aspectRatio: 1 },
  empty: {
    borderWidth: 1.5,
    borderStyle: 'dashed',
    borderColor: Colors.borderStrong,
  },
  pressed: { opacity: 0.85 },
  title: { ...Type.bodyMd, fontWeight: FontWeight.bold, color: Colors.primary },
  hint: { ...Type.caption, textAlign: 'center', color: Colors.textSecondary },
  badge: {
    position: 'absolute',
    right: Space[2],
    bottom: Space[2],
    padding: Space[2],
    borderRadius: BorderRadius.full,
    backgroundColor: Colors.primary,
  },
  cover: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: Colors.overlay,
  },
  links: { flexDirection: 'row', flexWrap: 'wrap', justifyContent: 'center', gap: Space[4] },
  link: { minHeight: 44, justifyContent: 'center' },
  linkText: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.textLink },
  destructive: { color: Colors.error },
  faint: { opacity: 0.45 },
});
