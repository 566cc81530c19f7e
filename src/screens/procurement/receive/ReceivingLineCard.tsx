/*
 * Draws one line of a delivery and sends what the user changes to the parent, keeping no typed
 * text of its own. What was typed is laid over the known line first, and the figures, the bar and
 * the fields are all drawn from that merged line. An edit leaves through onChange with the
 * ingredient's id and shows up once the parent passes a new typed value back in. Fixed goods lose
 * their quantity controls, while the mode and the known price decide whether prices can be edited.
 */
import { Animated, Pressable, StyleSheet, Text, View } from 'react-native';
import { FieldRow } from '@/components/FieldRow';
import { RatioBar } from '@/components/RatioBar';
import { TextField } from '@/components/TextField';
import { exactNumber } from '@/domain/inventory/quantities';
import { formatCompactInr } from '@/domain/inventory/stockHealth';
import {
  expectedNow,
  fmtReceiveQty,
  presetReceiveQty,
  RECEIVE_PRESETS,
  type ReceivingLine,
  receivedNow,
  receiveLineProgress,
  receiveLineProgressPct,
} from '@/domain/procurement/arrivingGoods';
import { readAmount, readGst } from '@/domain/procurement/billForm';
import { formatMsg, useTranslation } from '@/i18n';
import { BorderRadius, Box, Colors, FontWeight, Layout, Space, Type } from '@/theme';
import { formatIndianNumber } from '@/utils/money';
import { QuantityStepper } from './QuantityStepper';
import { type ReceiveMode, type TypedLine, withTyped } from './typedGoods';
import { useCardEntrance } from './useCardEntrance';

interface Props {
  /**
   * The line without the user's typing. Its price, not the merged one, decides whether stock mode
   * shows the price field.
   */
  known: ReceivingLine;
  /**
   * Undefined while there is no typed entry for this line; the card then shows the known values.
   */
  typed: TypedLine | undefined;
  index: number;
  mode: ReceiveMode;
  /** Rupees, with tax. */
  lineTotal: number;
  /** The goods are in the books: only prices can be changed. */
  isFixed: boolean;
  /**
   * Gets just the field that was edited, such as { price: '300' }. A receiver that put this in
   * place of the earlier entry, instead of merging it, would lose a quantity typed before.
   */
  onChange: (ingredientId: string, typed: TypedLine) => void;
}

/**
 * Quantities come in through the stepper or a preset button, prices through the fields at the
 * bottom. The hooks and the merge run for any mode, and the conditions in the markup choose what
 * is shown.
 */
export function ReceivingLineCard({ known, typed, index, mode, lineTotal, isFixed, onChange }: Props) {
  const { t } = useTranslation();
  const entrance = useCardEntrance(index);
  // Everything drawn below reads this merged line, with one exception: the test for showing the
  // prices reads known.price. If it read the merged price, the field would vanish in stock mode as
  // soon as the first digit typed into it made an amount above zero.
  const line = withTyped(known, typed, isFixed);
  // remaining is what was open before this delivery, so the figures take the present quantity into
  // account themselves. With 10 ordered, 2.4 received so far and 7.6 remaining, an expected
  // quantity of 7.6 gives Received 2.4 + 7.6 = 10 and Pending 7.6 - 7.6 = 0.
  const { ingredientId, name, unit, ordered, receivedSoFar, remaining } = line;
  // Used as a yes or no: above zero it makes the Received figure bold and, where some of the line
  // came earlier, adds the sentence that tells how much is already in.
  const quantity = receivedNow(line);
  const percent = receiveLineProgressPct(line);
  // From 100 percent on, the number and the bar turn to the success colours. The two are separate
  // values because the text takes the badge's text colour and the bar the plain one.
  const [ink, bar] =
    percent >= 100 ? [Colors.badge.success.text, Colors.success] : [Colors.primary, Colors.primary];
  // The stepper and the presets both end here. The quantity travels as text, like something typed
  // by hand, which is why a preset's number goes through exactNumber first.
  const receive = (receivedQty: string) => onChange(ingredientId, { receivedQty });
  return (
    <Animated.View style={[styles.card, entrance]}>
      <View style={styles.head}>
        <Text numberOfLines={2} style={styles.name}>
          {name}
        </Text>
        <Text style={[styles.percent, { color: ink }]}>{percent}%</Text>
      </View>
      <View style={styles.figures}>
        <Figure label="Ordered" value={fmtReceiveQty(ordered, unit)} />
        <Figure
          label="Received"
          value={fmtReceiveQty(receivedSoFar + expectedNow(line), unit)}
          isStrong={quantity > 0}
        />
        {remaining > 0 && (
          <Figure label="Pending" value={fmtReceiveQty(remaining - expectedNow(line), unit)} />
        )}
      </View>
      {receivedSoFar > 0 && quantity > 0 && (
        <Text style={styles.fact}>
          {formatMsg(t.poLineIsIn, {
            received: exactNumber(receivedSoFar),
            ordered: fmtReceiveQty(ordered, unit),
          })}
        </Text>
      )}
      <RatioBar ratio={receiveLineProgress(line)} color={bar} />
      {!isFixed && (
        <QuantityStepper
          label={`Received quantity, ${name}`}
          value={line.receivedQty}
          max={remaining}
          unit={unit}
          onChange={receive}
        />
      )}
      {!isFixed && remaining > 0 && (
        <View style={styles.presets}>
          {RECEIVE_PRESETS.map(({ key, fraction, label }) => (
            <Pressable
              key={key}
              accessibilityRole="button"
              accessibilityLabel={`${label}, ${name}`}
              hitSlop={{ top: 4, bottom: 4 }}
              onPress={() => receive(exactNumber(presetReceiveQty(remaining, fraction)))}
              style={({ pressed }) => [styles.preset, pressed && styles.pressed]}
            >
              <Text style={styles.presetLabel}>{label}</Text>
            </Pressable>
          ))}
        </View>
      )}
      {/* What was never bought has no price yet, and the server takes no goods without one. */}
      {(mode === 'bill' || !readAmount(known.price)) && (
        <Prices line={line} mode={mode} lineTotal={lineTotal} onChange={onChange} />
      )}
    </Animated.View>
  );
}

/**
 * The label is put in capitals here, so callers pass it in ordinary case. Without isStrong the
 * value keeps its muted colour and weight.
 */
const Figure = ({ label, value, isStrong }: { label: string; value: string; isStrong?: boolean }) => (
  <View style={styles.figure}>
    <Text style={styles.caption}>{label.toUpperCase()}</Text>
    <Text style={[styles.value, isStrong && styles.strong]}>{value}</Text>
  </View>
);

interface PricesProps extends Pick<Props, 'mode' | 'lineTotal' | 'onChange'> {
  /**
   * The merged line, so the fields show the text as it was typed, even while it can't be read as a
   * number.
   */
  line: ReceivingLine;
}

/**
 * Stock mode gets the price alone. Bill mode adds the GST field, the rate in words and the total,
 * and the total appears only when both a received quantity and a line total are above zero.
 */
function Prices({ line, mode, lineTotal, onChange }: PricesProps) {
  const { t } = useTranslation();
  const { ingredientId, unit } = line;
  // Null means the text can't be read and puts the error under the field. Zero is no error, but it
  // is falsy, so the line with the rupee price is left out for it.
  const price = readAmount(line.price);
  // Follows the same rule as the price: null brings the error, zero just leaves out the GST fact.
  // It is read in stock mode too, where nothing shows it.
  const gst = readGst(line.gstPct);
  return (
    <>
      <FieldRow>
        <TextField
          label="Price/unit"
          accessibilityHint={line.name}
          placeholder="0"
          keyboardType="decimal-pad"
          selectTextOnFocus
          maxLength={20}
          value={line.price}
          error={price === null ? formatMsg(t.peNumberWanted, { field: 'Price/unit' }) : null}
          onChangeText={(text) => onChange(ingredientId, { price: text })}
        />
        {mode === 'bill' && (
          <TextField
            label="GST %"
            accessibilityHint={line.name}
            keyboardType="decimal-pad"
            selectTextOnFocus
            maxLength={20}
            value={line.gstPct}
            error={gst === null ? formatMsg(t.peNumberWanted, { field: 'GST %' }) : null}
            onChangeText={(text) => onChange(ingredientId, { gstPct: text })}
          />
        )}
      </FieldRow>
      <View style={styles.facts}>
        {price ? (
          <Text style={styles.fact}>
            ₹{formatIndianNumber(price, 0, 6)}/{unit}
          </Text>
        ) : null}
        {mode === 'bill' && gst ? <Text style={styles.fact}>GST {exactNumber(gst)}%</Text> : null}
        {mode === 'bill' && receivedNow(line) > 0 && lineTotal > 0 && (
          <Text style={[styles.fact, styles.total]}>Total {formatCompactInr(lineTotal)}</Text>
        )}
      </View>
    </>
  );
}

/**
 * The percent and the figures use tabular digits, which all have the same width, so the text
 * doesn't shift sideways while a quantity is being changed.
 */
const styles = StyleSheet.create({
  card: { ...Box.lg, gap: Space[2.5], paddingVertical: Space[3], paddingHorizontal: Layout.cardPadding },
  head: { flexDirection: 'row', gap: Space[3] },
  name: { ...Type.bodyMd, flex: 1, fontWeight: FontWeight.bold, color: Colors.textPrimary },
  percent: { ...Type.bodyMd, fontWeight: FontWeight.bold, fontVariant: ['tabular-nums'] },
  figures: { flexDirection: 'row', gap: Space[2] },
  figure: { flex: 1 },
  caption: { ...Type.caption, color: Colors.textSecondary },
  value: { ...Type.label, color: Colors.textMutedStrong, fontVariant: ['tabular-nums'] },
  strong: { fontWeight: FontWeight.bold, color: Colors.textPrimary },
  presets: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
  preset: {
    flexGrow: 1,
    minWidth: 52,
    minHeight: 36,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: Layout.divider,
    borderRadius: BorderRadius.full,
    borderColor: Colors.primaryTintBorder,
  },
  pressed: { backgroundColor: Colors.primarySubtle },
  presetLabel: { ...Type.label, fontWeight: FontWeight.bold, color: Colors.primary },
  facts: { flexDirection: 'row', flexWrap: 'wrap', columnGap: Space[3] },
  fact: { ...Type.label, color: Colors.textSecondary },
  total: { fontWeight: FontWeight.bold, color: Colors.primary },
});
