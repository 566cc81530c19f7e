import { useState } from 'react';
import { ScrollView, StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { Box, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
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
  /** How many tiles stand in a line of the grid. */
  perRow?: number;
  /** Puts the tiles in one row that scrolls sideways, each at least so wide. The row's edge cuts no figure. */
  tileWidth?: number;
}

/** Figures with their labels, such as totals on top of a report. */
export function StatTiles({ stats, perRow, tileWidth }: Props) {
  const [room, setRoom] = useState(0);
  const [tileRoom, setTileRoom] = useState(0);
  const words = stats.flatMap(({ label }) => label.split(' '));
  const longestWord = words.sort((a, b) => b.length - a.length)[0] ?? '';
  const tile = { longestWord, room: tileRoom, onRoom: setTileRoom };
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
            <Tile {...stat} {...tile} />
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
              {stat && <Tile {...stat} {...tile} />}
            </View>
          ))}
        </View>
      ))}
    </View>
  );
}

const GAP = Space[2];
/** So much of the next tile shows, to tell that there are more. It is less than a tile's padding: no digit is cut. */
const PEEK = Space[2];

/** Widens the tiles so that a whole number of them fits, and `PEEK` of the next one. */
function wholeTile(least: number, room: number, count: number): number {
  const fitting = Math.floor((room - PEEK) / (least + GAP));
  const doAllFit = count * (least + GAP) - GAP <= room;
  return doAllFit || fitting < 1 ? least : (room - PEEK) / fitting - GAP;
}

interface TileProps extends Stat {
  /** Of all tiles, so that their labels have one size. */
  longestWord: string;
  /** How wide the texts may be: the same for all tiles. */
  room: number;
  onRoom: (width: number) => void;
}

function Tile({ label, value, color, icon, hint, longestWord, room, onRoom }: TileProps) {
  // The device's text size enlarges every font size again when the text is drawn.
  const { fontScale } = useWindowDimensions();
  const width = room / fontScale;
  const figure = String(value);
  return (
    <View style={styles.tile}>
      {icon && <Icon name={icon} size={IconSize.sm} color={color ?? Colors.primary} />}
      <View
        onLayout={({ nativeEvent }) => onRoom(nativeEvent.layout.width)}
        style={[styles.figure, { minHeight: lineHeightOf(LARGEST) * fontScale }]}
      >
        <Text style={[styles.value, sizeFor(figure, width, LARGEST), { color: color ?? Colors.textPrimary }]}>
          {figure}
        </Text>
      </View>
      <Text style={[styles.label, sizeFor(longestWord, width * THIN, Type.caption.fontSize)]}>{label}</Text>
      {hint ? <Text style={[Type.caption, { color: Colors.textSecondary }]}>{hint}</Text> : null}
    </View>
  );
}

const LARGEST = 20;
const SMALLEST = 10;

/** Average width of a bold letter or digit, as a part of the font size. Commas, points and blanks count half. */
const GLYPH_WIDTH = 0.67;
/** The label isn't bold, so about this much more of it fits into the same width. */
const THIN = 1.1;

/**
 * The font size at which the text fits. An amount that is cut off reads as another amount, so long ones get smaller;
 * below the smallest size the text breaks into lines.
 */
function sizeFor(text: string, width: number, largest: number) {
  const narrow = text.match(/[,.: ]/g)?.length ?? 0;
  const fitting = width > 0 ? width / ((text.length - narrow / 2) * GLYPH_WIDTH) : largest;
  const fontSize = Math.floor(Math.max(SMALLEST, Math.min(largest, fitting)));
  return { fontSize, lineHeight: lineHeightOf(fontSize) };
}

const lineHeightOf = (fontSize: number) => Math.round(fontSize * 1.4);

const styles = StyleSheet.create({
  scroll: { flexGrow: 0, flexShrink: 0 },
  grid: { gap: Space[2] },
  line: { flexDirection: 'row', gap: GAP },
  cell: { flex: 1 },
  tile: { ...Box.md, flexGrow: 1, gap: Space[0.5], paddingVertical: Space[3], paddingHorizontal: Space[2.5] },
  figure: { justifyContent: 'center' },
  value: { fontWeight: FontWeight.bold, fontVariant: ['tabular-nums'] },
  label: { ...Type.caption, fontWeight: FontWeight.medium, color: Colors.textSecondary },
});
