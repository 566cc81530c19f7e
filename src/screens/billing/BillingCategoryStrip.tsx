/*
 * Shows the categories as a row of chips that scrolls sideways, with the caller holding the
 * selection. If there are too many, the row is cut short and ends with a button that opens a sheet
 * with the full list. A choice made there closes the sheet, returns the row to its start and is
 * passed to the caller, whose new selection then decides which chips the row shows. A hook gathers
 * scroll position, content width and visible width, and from them tells at which ends a fade
 * covers the row.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { useRef, useState } from 'react';
import {
  type LayoutChangeEvent,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Pressable,
  ScrollView,
  StyleSheet,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { BottomSheet } from '@/components/BottomSheet';
import { selectedButton } from '@/components/browserControls';
import { Icon } from '@/components/Icon';
import { categoryStemForDedupe } from '@/domain/menu/categories';
import { translateCategoryForDisplay } from '@/domain/menu/displayNames';
import { type AppLanguage, useTranslation } from '@/i18n';
import { Colors, PosBilling } from '@/theme';
import { toTitleCaseWords } from '@/utils/toTitleCaseWords';

/** With more categories than these, the strip shows eight and a button for the list of all. */
const MAX_CHIPS = 10;
/**
 * Ten categories are all shown, without a button. With eleven, the strip keeps 8 and the button
 * tells 3.
 */
const CHIPS_BESIDE_MORE = 8;
/** Padding around the chips, so that each can be touched on 44 points. */
const TOUCH_ROOM = 6;

/**
 * The ellipsis takes one of the allowed places, so the result stays within the limit. With a limit
 * of 14, "Tandoori Starters" (17 characters) keeps its first 13 and becomes "Tandoori Star…".
 */
function ellipsizeCategoryLabel(text: string, limit: number): string {
  const label = text.trim();
  return label.length <= limit ? label : `${label.slice(0, limit - 1)}…`;
}

interface Props {
  /** The first one is "All". */
  categories: readonly string[];
  /**
   * Compared with the category's own text and not with its translated label, so it must match an
   * entry of the list exactly.
   */
  selected: string;
  onSelect: (category: string) => void;
  /** How many dishes each category has, by the category's stem. */
  counts: ReadonlyMap<string, number>;
  /**
   * The number for "All", which isn't looked up in the counts.
   */
  total: number;
  compact: boolean;
}

export function BillingCategoryStrip(props: Props) {
  const { categories, selected, compact, onSelect } = props;
  const [isListOpen, setListOpen] = useState(false);
  const { strip, fades, ...scrolling } = useStripFades();
  const hasMore = categories.length > MAX_CHIPS;
  const kept = hasMore ? categories.slice(0, CHIPS_BESIDE_MORE) : categories;
  const moreCount = categories.length - kept.length;
  // A category that was chosen from the full list comes first on the strip. Otherwise the chosen one wouldn't show.
  const isElsewhere = !kept.includes(selected) && categories.includes(selected);
  // "All" keeps the first place, hence slice(1). With the tenth of twelve categories selected, the
  // strip shows "All", that one and the 7 others it kept. A selection that isn't in the list at
  // all gets no chip.
  const shown = isElsewhere ? ['All', selected, ...kept.slice(1)] : kept;
  // Compact chips may grow to 420 points instead of 220, so they have room for the longer label.
  const limit = compact ? 28 : 14;
  return (
    <View style={styles.strip}>
      <ScrollView
        ref={strip}
        horizontal
        showsHorizontalScrollIndicator={false}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={styles.chips}
        {...scrolling}
      >
        {shown.map((category) => (
          <CategoryChip key={category} {...props} category={category} limit={limit} />
        ))}
        {hasMore && (
          <Pressable
            accessibilityRole="button"
            accessibilityLabel={`More categories, ${moreCount} additional`}
            hitSlop={TOUCH_ROOM}
            onPress={() => setListOpen(true)}
            style={[styles.chip, compact && styles.compactChip]}
          >
            <Icon name="ellipsis-horizontal" size={16} color={PosBilling.textInactivePill} />
            <Text style={styles.label}>More</Text>
            <Text style={styles.moreCount}>{moreCount}</Text>
          </Pressable>
        )}
      </ScrollView>
      {fades.left && <Fade style={{ left: 0 }} colors={[Colors.surface, CLEAR]} />}
      {fades.right && <Fade style={{ right: 0 }} colors={[CLEAR, Colors.surface]} />}
      <BottomSheet open={isListOpen} onClose={() => setListOpen(false)} title="All categories">
        <View style={styles.all}>
          {categories.map((category) => (
            <CategoryChip
              key={category}
              {...props}
              category={category}
              limit={60}
              onSelect={(chosen) => {
                // This handler stands after the spread props and therefore replaces the caller's
                // onSelect, which it calls last.
                setListOpen(false);
                // A category from outside the usual eight appears second on the strip, which would
                // be out of sight if the strip stayed scrolled to the right.
                strip.current?.scrollTo({ x: 0 });
                onSelect(chosen);
              }}
            />
          ))}
        </View>
      </BottomSheet>
    </View>
  );
}

/** The surface's white, fully transparent. */
const CLEAR = 'rgba(255, 255, 255, 0)';

/**
 * Lies on top of the chips at one end. Its style turns pointer events off, so the chips below it
 * can still be touched.
 */
function Fade({ colors, style }: { colors: [string, string]; style: ViewStyle }) {
  return (
    <LinearGradient
      colors={colors}
      start={{ x: 0, y: 0 }}
      end={{ x: 1, y: 0 }}
      style={[styles.fade, style]}
    />
  );
}

/**
 * Being this close to an end, in points, counts as having reached it, so a tiny offset brings up
 * no fade.
 */
const FADE_FROM = 8;

/** Tells at which ends the strip can be scrolled further, to fade it there. */
function useStripFades() {
  const strip = useRef<ScrollView>(null);
  // Kept in a ref because the three values arrive in separate events, and storing one of them
  // needn't cause a render.
  const measures = useRef({ offset: 0, content: 0, view: 0 });
  const [fades, setFades] = useState({ left: false, right: false });
  // Takes the measure that an event brings and works out both fades from it and the last known
  // values of the others.
  const note = (change: Partial<typeof measures.current>) => {
    Object.assign(measures.current, change);
    const { offset, content, view } = measures.current;
    const left = offset > FADE_FROM;
    // With content of 600 and a view of 360, the right fade shows while the offset is below 600 -
    // 360 - 8 = 232. Before the first layout the view is 0, and the check keeps the fade away.
    const right = view > 0 && offset < content - view - FADE_FROM;
    // Returning the same object lets React skip the update. Scrolling calls this many times, while
    // the fades change only near the ends.
    setFades((now) => (now.left === left && now.right === right ? now : { left, right }));
  };
  // Apart from strip and fades, these are named like props of ScrollView, because the caller
  // spreads them onto it. Another value added here would end up there too.
  return {
    strip,
    fades,
    scrollEventThrottle: 32,
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) =>
      note({ offset: nativeEvent.contentOffset.x }),
    // React Native passes width and height; the first is enough for a strip that scrolls sideways.
    onContentSizeChange: (content: number) => note({ content }),
    onLayout: ({ nativeEvent }: LayoutChangeEvent) => note({ view: nativeEvent.layout.width }),
  };
}

/**
 * "All" is a fixed key and takes the translation that is passed in, unshortened. Other names are
 * translated first and shortened last, so the limit applies to the text on the screen. Hindi skips
 * the title case, as its script has no capitals.
 */
function labelOf(category: string, language: AppLanguage, limit: number, all: string): string {
  if (category === 'All') return all;
  const shown = translateCategoryForDisplay(category, language);
  return ellipsizeCategoryLabel(language === 'hi' ? shown : toTitleCaseWords(shown), limit);
}

/**
 * Serves both the strip and the sheet, which differ in the limit and in what onSelect does.
 */
function CategoryChip({
  category,
  selected,
  onSelect,
  counts,
  total,
  compact,
  limit,
}: Omit<Props, 'categories'> & { category: string; limit: number }) {
  const { t, language } = useTranslation();
  const isSelected = category === selected;
  const label = labelOf(category, language, limit, t.all);
  // The counts are keyed by stem, so the category is reduced to its stem before the lookup. A
  // category without an entry counts 0, and "All" has its total only while it is selected. A 0 is
  // left out of the label and of the spoken text.
  const count =
    category === 'All' ? (isSelected ? total : 0) : (counts.get(categoryStemForDedupe(category)) ?? 0);
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel={[label, count > 0 && `${count} ${t.items}`].filter(Boolean).join(', ')}
      {...selectedButton(isSelected)}
      hitSlop={TOUCH_ROOM}
      onPress={() => onSelect(category)}
      style={[styles.chip, compact && styles.compactChip, isSelected && styles.selectedChip]}
    >
      <Text numberOfLines={1} style={[styles.label, isSelected && styles.selectedLabel]}>
        {label}
        {count > 0 && <Text style={styles.count}> ({count})</Text>}
      </Text>
    </Pressable>
  );
}

/**
 * A compact chip is at least 32 points high, and 6 points of touch room above and below make 44.
 * The vertical padding of the row equals TOUCH_ROOM and should change with it, since touches
 * outside a parent's bounds may not reach the chip.
 */
const styles = StyleSheet.create({
  strip: { borderBottomWidth: 1, borderColor: Colors.divider, backgroundColor: Colors.surface },
  chips: { gap: 8, paddingHorizontal: 12, paddingVertical: 6 },
  fade: { position: 'absolute', top: 0, bottom: 0, width: 18, pointerEvents: 'none' },
  all: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    minHeight: 36,
    maxWidth: 220,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderColor: PosBilling.pillBorderInactive,
    borderRadius: 18,
    backgroundColor: Colors.surface,
  },
  compactChip: { minHeight: 32, maxWidth: 420 },
  selectedChip: { borderColor: PosBilling.navyActive, backgroundColor: PosBilling.navyActive },
  label: { fontSize: 14, lineHeight: 22, fontWeight: '600', color: Colors.textPrimary },
  selectedLabel: { color: Colors.textInverse },
  count: { fontWeight: '400' },
  moreCount: {
    minWidth: 20,
    paddingHorizontal: 5,
    overflow: 'hidden',
    borderRadius: 10,
    textAlign: 'center',
    fontSize: 12,
    lineHeight: 20,
    fontWeight: '700',
    color: Colors.textInverse,
    backgroundColor: PosBilling.navyActive,
  },
});
