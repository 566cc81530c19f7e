import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { TextField } from '@/components/TextField';
import { Colors, IconSize, Space } from '@/theme';
import type { PreOrderSetup } from './setup';
import type { CustomerSearch } from './useReturningCustomer';

interface Props {
  setup: PreOrderSetup;
  onChange: (part: Partial<PreOrderSetup>) => void;
  lookup: CustomerSearch;
}

export function CustomerStep({ setup: { name, phone, email }, onChange, lookup }: Props) {
  const { customer, isSearching, search } = lookup;
  const orders = customer?.orderCount ? ` · ${customer.orderCount} orders` : '';
  return (
    <>
      <TextField
        label="Mobile number *"
        placeholder="10-digit mobile"
        keyboardType="phone-pad"
        value={phone}
        onChangeText={(text) => onChange({ phone: text })}
        trailing={<SearchButton isSearching={isSearching} onPress={() => void search()} />}
      />
      {customer && (
        <View accessibilityLiveRegion="polite">
          <ListCard
            icon="person-circle-outline"
            title={customer.name || name.trim() || 'Returning customer'}
            meta={`+91 ${customer.phone}${orders}`}
          />
        </View>
      )}
      <TextField
        label="Customer name *"
        placeholder="Full name"
        autoCapitalize="words"
        value={name}
        onChangeText={(text) => onChange({ name: text })}
      />
      <TextField
        label="Email (optional)"
        placeholder="For receipt / notifications"
        keyboardType="email-address"
        autoCapitalize="none"
        value={email}
        onChangeText={(text) => onChange({ email: text })}
      />
    </>
  );
}

function SearchButton({ isSearching, onPress }: { isSearching: boolean; onPress: () => void }) {
  return (
    <Pressable
      accessibilityRole="button"
      accessibilityLabel="Search customer"
      aria-busy={isSearching}
      disabled={isSearching}
      onPress={onPress}
      style={styles.search}
    >
      {isSearching ? (
        <ActivityIndicator size="small" color={Colors.primary} />
      ) : (
        <Icon name="search" size={IconSize.md} color={Colors.primary} />
      )}
    </Pressable>
  );
}

const styles = StyleSheet.create({
  search: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center', marginRight: -Space[3] },
});
