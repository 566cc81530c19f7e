/*
 * Draws a framed text input with a search icon in front and, once there is text, a button that
 * empties it. The text belongs to the caller: typing and clearing both go through `onChangeText`,
 * and the field changes when the new `value` comes back.
 */
import type { ComponentProps } from 'react';
import { Pressable, StyleSheet, TextInput, View } from 'react-native';
import { useTranslation } from '@/i18n';
import { Box, Colors, FontSize, FramedInput, IconSize, Layout, Space } from '@/theme';
import { Icon } from './Icon';
import { useFocused } from './useFocused';

/**
 * Other input props pass through, but `style` is left out because the frame and the input are
 * styled here.
 */
interface Props extends Omit<ComponentProps<typeof TextInput>, 'style' | 'value' | 'onChangeText'> {
  value: string;
  onChangeText: (text: string) => void;
  placeholder: string;
}

/** Filter loaded records with the text as it is. To search on the server, pass it through `useSettledText` first. */
export function SearchField({ value, onChangeText, placeholder, ...input }: Props) {
  const { t } = useTranslation();
  // The listeners are spread after `input`, so they take the place of a caller's handlers of the
  // same name. That is why the hook is given `input` as well.
  const { isFocused, listeners } = useFocused(input);
  return (
    <View style={[styles.frame, isFocused && { borderColor: Colors.primary }]}>
      <Icon name="search-outline" size={IconSize.sm} color={Colors.textSecondary} />
      <TextInput
        inputMode="search"
        returnKeyType="search"
        autoCorrect={false}
        placeholderTextColor={Colors.textSecondary}
        accessibilityLabel={placeholder}
        {...input}
        {...listeners}
        value={value}
        onChangeText={onChangeText}
        placeholder={placeholder}
        style={styles.input}
      />
      {value ? (
        <Pressable
          accessibilityRole="button"
          accessibilityLabel={t.settingsSearchClear}
          onPress={() => onChangeText('')}
          style={styles.clear}
        >
          <Icon name="close-circle" size={IconSize.sm} color={Colors.textSecondary} />
        </Pressable>
      ) : null}
    </View>
  );
}

/**
 * The input's least height is the tap target less two line widths, which leaves room for the
 * frame's border above and below. The whole field then stays at the tap target's height.
 */
const styles = StyleSheet.create({
  frame: {
    ...Box.md,
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[2],
    minHeight: Layout.minTapTarget,
    paddingLeft: Space[3],
  },
  input: { ...FramedInput, minHeight: Layout.minTapTarget - 2 * Layout.divider, fontSize: FontSize.md },
  clear: { width: 44, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
});
