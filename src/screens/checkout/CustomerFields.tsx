/*
 * Draws the inputs for name and mobile number and looks up whether the number belongs to a known
 * customer. The texts belong to the parent: each edit, and each customer found, is reported
 * through `onChange` as a complete pair and shows only once the parent passes it back. The lookup
 * also supplies the state of the search button, the count of missing digits and the answer shown
 * below the fields.
 */
import { ActivityIndicator, StyleSheet, Text, TextInput, useWindowDimensions, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { Pill } from '@/components/Pill';
import { type CustomerLookupStatus, useCustomerLookup } from '@/domain/customers/useCustomerLookup';
import { Box, Colors, FontSize, FramedInput, IconSize, Layout, Space, Type } from '@/theme';
import { digitsOf, normalizeIndianMobileDigits } from '@/utils/phoneNumbers';

/**
 * The text as it stands in the fields. It isn't trimmed here; the components that use these fields
 * do that when they pass it on.
 */
export interface TypedCustomer {
  name: string;
  phone: string;
}

interface Props extends TypedCustomer {
  /**
   * Replaces both values at once, so a parent that stores only one of them loses the other.
   */
  onChange: (customer: TypedCustomer) => void;
  /** Says how many digits are still missing. */
  countsDigits?: boolean;
}

/**
 * Sets the length above which a number is cleaned up, and the range of the hint: it shows for 1 to
 * 9 missing digits, but not for 10, when nothing has been typed yet.
 */
const MOBILE_DIGITS = 10;
/** Wide enough to show all ten digits. */
const FIELD_WIDTH = 136;

/** When the number is known, the name is filled in. */
export function CustomerFields({ name, phone, onChange, countsDigits = false }: Props) {
  // The system's text size, needed because the fields must grow along with their letters.
  const { fontScale } = useWindowDimensions();
  // A name that staff have typed is kept; only an empty or blank one gives way to the known name.
  // The number is replaced by the known customer's in either case.
  const { status, isSearching, missingDigits, search } = useCustomerLookup(phone, (known) =>
    onChange({ name: name.trim() ? name : known.name, phone: known.phone }),
  );

  // Counts digits, not characters: '12345 67890' has ten and is passed on as typed, with its
  // space.
  const changePhone = (text: string) => {
    // More than ten digits come from a pasted number with its country code, which is removed. An eleventh digit that
    // was typed is ignored.
    const isTooLong = digitsOf(text).length > MOBILE_DIGITS;
    // When no number can be made out of the longer text, the former `phone` is sent again and the
    // field stays as it was.
    onChange({ name, phone: isTooLong ? normalizeIndianMobileDigits(text) || phone : text });
  };

  // At a text size of 1.5 each field needs at least 204. When two of them no longer fit side by
  // side, the row wraps and they stand one below the other.
  const frame = [styles.frame, { minWidth: FIELD_WIDTH * fontScale }];
  return (
    <View style={styles.block}>
      <View style={styles.fields}>
        <View style={frame}>
          <TextInput
            value={name}
            onChangeText={(text) => onChange({ name: text, phone })}
            autoCapitalize="words"
            accessibilityLabel="Customer name"
            placeholder="Customer name"
            placeholderTextColor={Colors.textSecondary}
            style={styles.input}
          />
        </View>
        <View style={frame}>
          <TextInput
            value={phone}
            onChangeText={changePhone}
            keyboardType="phone-pad"
            accessibilityLabel="10-digit mobile"
            placeholder="10-digit mobile"
            placeholderTextColor={Colors.textSecondary}
            style={styles.input}
          />
          {isSearching && <ActivityIndicator size="small" color={Colors.primary} />}
        </View>
      </View>
      <View style={styles.foot}>
        <Answer status={status} />
        {countsDigits && missingDigits > 0 && missingDigits < MOBILE_DIGITS && (
          <Text style={styles.hint}>
            {`Enter ${missingDigits} more ${missingDigits === 1 ? 'digit' : 'digits'} to search`}
          </Text>
        )}
        <Button
          size="sm"
          variant="ghost"
          label={isSearching ? 'Searching…' : 'Find existing customer'}
          leftIcon={<Icon name="search" size={IconSize.xs} color={Colors.textMutedStrong} />}
          disabled={!search}
          onPress={search ?? undefined}
        />
      </View>
    </View>
  );
}

/**
 * Tells staff the result of the lookup. The live region lets a screen reader announce it without
 * moving the focus.
 */
function Answer({ status }: { status: CustomerLookupStatus }) {
  // Without a result there is no pill at all, so an unfinished number isn't called a new customer.
  if (status === 'none') return null;
  // With 'none' gone, whatever isn't 'found' is shown as a new customer. A further status would
  // need its own case here.
  const [label, { bg, text }] =
    status === 'found'
      ? ['Existing customer found', Colors.badge.success]
      : ['New customer', Colors.badge.info];
  return (
    <View accessibilityLiveRegion="polite">
      <Pill dot label={label} look={{ bg, fg: text }} />
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: Space[2] },
  fields: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] },
  frame: {
    ...Box.md,
    flex: 1,
    flexDirection: 'row',
    alignItems: 'center',
    minHeight: Layout.minTapTarget,
    paddingHorizontal: Space[3],
  },
  input: { ...FramedInput, minHeight: Layout.minTapTarget - 2 * Layout.divider, fontSize: FontSize.md },
  foot: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: Space[2] },
  hint: { ...Type.caption, flexShrink: 1, color: Colors.textSecondary },
});
