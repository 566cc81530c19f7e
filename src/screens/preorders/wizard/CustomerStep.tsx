import { ActivityIndicator, Pressable, StyleSheet, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { inputsOf } from '@/components/inputsOf';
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

export function CustomerStep({ setup, onChange, lookup }: Props) {
  const { field } = inputsOf(setup, onChange);
  const { customer, isSearching, search } = lookup;
  const orders = customer?.orderCount ? ` · ${customer.orderCount} orders` : '';
  return (
    <>
      <TextField
        label="Mobile number *"
        placeholder="10-digit mobile"
        keyboardType="phone-pad"
        {...field('phone')}
        trailing={<SearchButton isSearching={isSearching} onPress={() => void search()} />}
      />
      {customer && (
        <View accessibilityLiveRegion="polite">
          <ListCard
            icon="person-circle-outline"
            title={customer.name || setup.name.trim() || 'Returning customer'}
            meta={`+91 ${customer.phone}${orders}`}
          />
        </View>
      )}
      <TextField label="Customer name *" placeholder="Full name" autoCapitalize="words" {...field('name')} />
      <TextField
        label="Email (optional)"
        placeholder="For receipt / notifications"
        keyboardType="email-address"
        autoCapitalize="none"
        {...field('email')}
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
