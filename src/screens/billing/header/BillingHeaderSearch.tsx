/*
 * Draws the search field of the billing header, the button beside it and the chips with recent
 * searches. The text and the recent searches live in the billing search store, so whatever else
 * reads that store follows each keystroke; only the focus is local state. Typing writes to the
 * store at once, while submitting is what puts a text among the recent searches. A chip writes its
 * text back into the same store, which fills the field.
 */
import { useState } from 'react';
import { Keyboard, Pressable, StyleSheet, Text, TextInput, View } from 'react-native';
import { keepsFocus } from '@/components/browserControls';
import { Icon } from '@/components/Icon';
import { useBillingSearchStore } from '@/domain/billing/billingSearchStore';
import { dialogs } from '@/platform/dialogs';
import { Colors, NoOutline } from '@/theme';

/**
 * Nothing is scanned here: the button only opens a dialog that points to typing the code instead.
 */
const explainScan = () =>
  void dialogs.alert(
    'Scan item code',
    'Camera barcode scanning is coming soon. For now, type the item SKU (2–4 letter code) in search — e.g. CB for Cheese Balls.',
    [{ text: 'OK' }],
  );

/** Searches the menu below the header. */
export function BillingHeaderSearch({ compact = false }: { compact?: boolean }) {
  // `searchInput` is the field's value, so the field shows what the store holds, also when a chip
  // or the clear button has changed it.
  const { searchInput, recentSearches, setSearchInput, clearSearch, pushRecentSearch } =
    useBillingSearchStore();
  // Recent searches show only while the field has the focus and there is at least one. The row is
  // unmounted on blur, so the focus has to last until a press on a chip is through; otherwise the
  // chip would be gone before it could act. That is what `keepsFocus` is spread on the row for.
  const [isFocused, setFocused] = useState(false);
  // The same size serves the search, clear and barcode icons, to go with the lower compact field.
  const glyph = compact ? 16 : 20;
  return (
    <>
      <View style={styles.row}>
        <View style={[styles.field, compact && styles.compact]}>
          <Icon name="search-outline" size={glyph} color={Colors.textSecondary} />
          <TextInput
            value={searchInput}
            onChangeText={setSearchInput}
            onSubmitEditing={() => pushRecentSearch(searchInput)}
            onFocus={() => setFocused(true)}
            onBlur={() => setFocused(false)}
            placeholder="Search items or SKU…"
            placeholderTextColor={Colors.textSecondary}
            accessibilityLabel="Search items or SKU…"
            autoCapitalize="characters"
            autoCorrect={false}
            returnKeyType="search"
            style={[styles.input, compact && styles.compactInput]}
          />
          {searchInput !== '' && (
            <Pressable
              accessibilityRole="button"
              accessibilityLabel="Clear search"
              onPress={clearSearch}
              style={styles.clear}
            >
              <Icon name="close-circle" size={glyph} color={Colors.textSecondary} />
            </Pressable>
          )}
        </View>
        <Pressable
          accessibilityRole="button"
          accessibilityLabel="Scan barcode or item SKU"
          onPress={explainScan}
          style={({ pressed }) => [styles.scan, compact && styles.compact, pressed && styles.pressed]}
        >
          <Icon name="barcode-outline" size={glyph} color={Colors.surface} />
        </Pressable>
      </View>
      {isFocused && recentSearches.length > 0 && (
        <View {...keepsFocus} style={styles.recent}>
          {recentSearches.map((text) => (
            <RecentSearch key={text} text={text} />
          ))}
        </View>
      )}
    </>
  );
}

/**
 * One chip with two separate buttons: the text searches again, the cross removes the entry. They
 * lie side by side, not one inside the other, so a press on the cross doesn't also start a search.
 * Each selector picks a single function from the store, so typing doesn't render the chips again
 * through these subscriptions.
 */
function RecentSearch({ text }: { text: string }) {
  const setSearchInput = useBillingSearchStore((search) => search.setSearchInput);
  const removeRecentSearch = useBillingSearchStore((search) => search.removeRecentSearch);
  return (
    <View style={styles.chip}>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`Search ${text}`}
        onPress={() => {
          setSearchInput(text);
          // Closing the keyboard takes the focus from the field, which also hides the chips and
          // leaves the room to the results.
          Keyboard.dismiss();
        }}
        style={styles.chipText}
      >
        <Text numberOfLines={1} style={styles.chipLabel}>
          {text}
        </Text>
      </Pressable>
      <Pressable
        accessibilityRole="button"
        accessibilityLabel={`Remove ${text} from recent searches`}
        onPress={() => removeRecentSearch(text)}
        style={styles.chipClose}
      >
        <Icon name="close" size={14} color={Colors.surface} />
      </Pressable>
    </View>
  );
}

/**
 * `compact` stands after `field` and `scan` in the style arrays, so its height of 40 replaces
 * their 44; the scan button keeps its width of 44. `minWidth: 0` lets the input shrink in a narrow
 * header instead of pushing the clear button out. A long recent search is cut to one line, because
 * the chip is at most as wide as the row and its text part may shrink, while the cross keeps its
 * 40.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: 8 },
  field: {
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 44,
    paddingLeft: 12,
    borderRadius: 12,
    backgroundColor: Colors.surface,
  },
  compact: { height: 40 },
  input: {
    ...NoOutline,
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    padding: 0,
    fontSize: 15,
    color: Colors.textPrimary,
  },
  compactInput: { fontSize: 13 },
  clear: { width: 44, alignSelf: 'stretch', alignItems: 'center', justifyContent: 'center' },
  scan: {
    width: 44,
    height: 44,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: 'rgba(255, 255, 255, 0.16)',
  },
  pressed: { backgroundColor: 'rgba(255, 255, 255, 0.3)' },
  recent: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, paddingTop: 8, paddingBottom: 2 },
  chip: {
    flexDirection: 'row',
    maxWidth: '100%',
    minHeight: 40,
    borderRadius: 20,
    backgroundColor: 'rgba(255, 255, 255, 0.2)',
  },
  chipText: { flexShrink: 1, justifyContent: 'center', paddingLeft: 14 },
  chipLabel: { fontSize: 13, lineHeight: 20, fontWeight: '600', color: Colors.textInverse },
  chipClose: { width: 40, alignItems: 'center', justifyContent: 'center' },
});
