import { useDeferredValue, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useTranslation } from '@/i18n';
import { Colors, Space, Type } from '@/theme';
import { ReceivingLineCard } from './ReceivingLineCard';
import { ReceivingLineTable } from './ReceivingLineTable';
import type { ReceiveMode } from './typedGoods';
import type { TypedGoods } from './useTypedGoods';

interface Props {
  goods: TypedGoods;
  mode: ReceiveMode;
  /** The goods are in the books: only prices can be changed. */
  isFixed: boolean;
}

/** The lines of the order: cards on a phone; on a tablet a table, with the card of the chosen line beside it. */
export function ReceivingLines(props: Props) {
  const { lines } = props.goods;
  const isWide = useWindowDimensions().width >= 720;
  // What fits on a phone is there at once, the other lines a moment later.
  const drawnLines = useDeferredValue(lines.length, 4);
  if (isWide) return <TableAndLine {...props} />;
  return lines.slice(0, drawnLines).map((_, place) => lineCard(props, place));
}

/** Give cards only what stays the same while another line is typed: else all thirty are drawn anew with each letter. */
function lineCard({ goods, mode, isFixed }: Props, place: number) {
  const line = goods.known[place];
  if (!line) return null;
  return (
    <ReceivingLineCard
      key={line.ingredientId}
      known={line}
      typed={goods.typed.lines[line.ingredientId]}
      index={place}
      mode={mode}
      lineTotal={goods.priced[place]?.total ?? 0}
      isFixed={isFixed}
      onChange={goods.changeLine}
    />
  );
}

/** From the top of a card to the buttons for its quantity. */
const CARD_HEAD = 76;

/** The quantity of the chosen line stands beside its row, however far down that is. */
function TableAndLine(props: Props) {
  const { t } = useTranslation();
  const { lines } = props.goods;
  const [selectedId, setSelectedId] = useState(
    () => (lines.find(({ remaining }) => remaining > 0) ?? lines[0])?.ingredientId,
  );
  const [tops, setTops] = useState<Readonly<Record<string, number>>>({});
  const top = (selectedId && tops[selectedId]) || 0;
  const place = lines.findIndex(({ ingredientId }) => ingredientId === selectedId);
  return (
    <View style={styles.sides}>
      <View style={styles.table}>
        <ReceivingLineTable
          lines={lines}
          selectedId={selectedId}
          onSelect={setSelectedId}
          onPlace={(id, y) => setTops((before) => ({ ...before, [id]: y }))}
        />
      </View>
      <View style={[styles.line, { marginTop: Math.max(0, top - CARD_HEAD) }]}>
        {place < 0 ? <Text style={styles.hint}>{t.poEmptyLines}</Text> : lineCard(props, place)}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  sides: { flexDirection: 'row', alignItems: 'flex-start', gap: Space[4] },
  table: { flex: 44 },
  line: { flex: 56 },
  hint: { ...Type.body, color: Colors.textSecondary },
});
