import { useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { BorderRadius, Colors, FontWeight, IconSize, Layout, Space, Type } from '@/theme';
import { Icon, type IconName } from './Icon';

interface Stat {
  label: string;
  value: string | number;
  color?: string;
  icon?: IconName;
  hint?: string;
}

interface Props {
  stats: readonly Stat[];
  /** Makes a grid with so many beside each other. */
  perRow?: number;
  /** Makes a row that scrolls sideways. They are at least so wide; its edge cuts no figure. */
  tileWidth?: number;
}

/** Figures with what they count. */
export function StatTiles({ stats, perRow, tileWidth }: Props) {
  const [room, setRoom] = useState(0);
  if (tileWidth) {
    const width = wholeTile(tileWidth, room, stats.length);
    return (
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        snapToInterval={width + GAP}
        onLayout={({ nativeEvent }) => setRoom(nativeEvent.layout.width)}
        style={styles.scroll}
        contentContainerStyle={styles.line}
      >
        {stats.map((stat) => (
          <View key={stat.label} style={{ width }}>
            <Tile {...stat} />
          </View>
        ))}
      </ScrollView>
    );
  }
  const beside = perRow ?? stats.length;
  const lines = Array.from({ length: Math.ceil(stats.length / beside) }, (_, line) =>
    Array.from({ length: beside }, (_, place) => stats[line * beside + place]),
  );
  return (
    <View style={styles.grid}>
      {lines.map((line) => (
        <View key={line[0]?.label} style={styles.line}>
          {line.map((stat, place) => (
            <View key={stat?.label ?? place} style={styles.cell}>
              {stat && <Tile {...stat} />}
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

const GAP = Space[2];
/** Of the next tile, which tells that there are more: less than what lies before its figure. */
const PEEK = Space[2];

/** Wide enough that the room ends between two tiles. */
function wholeTile(least: number, room: number, count: number): number {
  const fitting = Math.floor((room - PEEK) / (least + GAP));
  const doAllFit = count * (least + GAP) - GAP <= room;
  return doAllFit || fitting < 1 ? least : (room - PEEK) / fitting - GAP;
}

function Tile({ label, value, color, icon, hint }: Stat) {
  const [width, setWidth] = useState(0);
  // Large text from the device's settings makes each size larger once more.
  const { fontScale } = useWindowDimensions();
  const room = width / fontScale;
  const figure = String(value);
  const longestWord = label.split(' ').sort((a, b) => b.length - a.length)[0]!;
  return (
    <View style={styles.tile}>
      {icon && <Icon name={icon} size={IconSize.sm} color={color ?? Colors.primary} />}
      <View onLayout={({ nativeEvent }) => setWidth(nativeEvent.layout.width)}>
        <Text style={[styles.value, sizeFor(figure, room, LARGEST), { color: color ?? Colors.textPrimary }]}>
          {figure}
        </Text>
      </View>
      <Text style={[styles.label, sizeFor(longestWord, room * THIN, Type.caption.fontSize)]}>{label}</Text>
      {hint ? <Text style={[Type.caption, { color: Colors.textSecondary }]}>{hint}</Text> : null}
    </View>
  );
}

const LARGEST = 20;
const SMALLEST = 10;

/** Of bold letters and digits to their height; commas, points and blanks are half as wide. */
const GLYPH_WIDTH = 0.67;
/** So much more of a label's letters, which aren't bold, fits into the same width. */
const THIN = 1.1;

/** Half an amount is a wrong amount: a long figure or word is set smaller, and breaks when even that doesn't do. */
function sizeFor(text: string, width: number, largest: number) {
  const narrow = text.match(/[,.: ]/g)?.length ?? 0;
  const fitting = width > 0 ? width / ((text.length - narrow / 2) * GLYPH_WIDTH) : largest;
  const fontSize = Math.floor(Math.max(SMALLEST, Math.min(largest, fitting)));
  return { fontSize, lineHeight: Math.round(fontSize * 1.4) };
}

const styles = StyleSheet.create({
  scroll: { flexGrow: 0, flexShrink: 0 },
  grid: { gap: Space[2] },
  line: { flexDirection: 'row', gap: GAP },
  cell: { flex: 1 },
  tile: {
    flexGrow: 1,
    gap: Space[0.5],
    paddingVertical: Space[3],
    paddingHorizontal: Space[2.5],
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.md,
    backgroundColor: Colors.surface,
    borderColor: Colors.border,
  },
  value: { fontWeight: FontWeight.bold, fontVariant: ['tabular-nums'] },
  label: { ...Type.caption, fontWeight: FontWeight.medium, color: Colors.textSecondary },
});
