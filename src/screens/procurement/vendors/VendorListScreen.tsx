/*
 * Lists the vendors with their contact details and opens the vendor form to add or edit one.
 * Loaded vendors fill the cards and the figures at the head, while new vendors whose writes are
 * still waiting appear in rows of their own above the cards. Tapping a card passes on only the id,
 * and the form loads the vendor itself.
 */
import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text, View } from 'react-native';
import { HeaderButton } from '@/components/HeaderButton';
import { Icon } from '@/components/Icon';
import { RecordList } from '@/components/RecordList';
import { useHeaderRight } from '@/components/useHeaderRight';
import { useRefetchOnReturn } from '@/components/useRefetchOnReturn';
import { WaitingRows } from '@/components/WaitingRows';
import { useVendors } from '@/domain/procurement/queries';
import type { Vendor } from '@/domain/procurement/types';
import { openVendorWhatsApp } from '@/domain/procurement/vendorMessages';
import { useTranslation } from '@/i18n';
import { InventoryEmptyState } from '@/screens/inventory/kit/InventoryEmptyState';
import { InventoryFab } from '@/screens/inventory/kit/InventoryFab';
import { InventoryListCard } from '@/screens/inventory/kit/InventoryListCard';
import { InventoryScreenShell } from '@/screens/inventory/kit/InventoryScreenShell';
import { InventoryStatStrip } from '@/screens/inventory/kit/InventoryStatStrip';
import { useWaitingNew } from '@/server/offline/waitingWrites';
import { useAuthStore } from '@/server/session/authStore';
import { Colors, IconSize, Space, Type } from '@/theme';
import { textOf } from '@/utils/serverValues';
import { useCardColumns } from '../kit/useCardColumns';
import { WhatsAppButton } from '../kit/WhatsAppButton';

export function VendorListScreen() {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const columns = useCardColumns();
  const vendors = useVendors();
  useRefetchOnReturn(vendors.refetch);
  // An empty list stands in until there is data. The figures at the head therefore test
  // `vendors.data` and not the rows: else they would report 0 vendors before anything has loaded.
  const rows = vendors.data ?? [];

  // Shared by the header button and the floating one. Without parameters the form starts empty.
  const add = () => navigation.navigate('VendorForm');
  useHeaderRight(<HeaderButton icon="add-circle" label={t.vendorAddTitle} onPress={add} />);

  const open = ({ _id }: Vendor) => navigation.navigate('VendorForm', { vendorId: _id });
  return (
    <InventoryScreenShell>
      <RecordList
        load={vendors}
        rows={rows}
        columns={columns}
        loading={t.vendorLoading}
        scene="empty-no-purchase-orders"
        roomBelow={88}
        head={
          <>
            {vendors.data && (
              <InventoryStatStrip
                items={[
                  { label: 'Vendors', value: rows.length, tone: 'primary' },
                  { label: 'With phone', value: rows.filter(({ phone }) => phone).length },
                ]}
              />
            )}
            <WaitingVendors />
          </>
        }
        empty={
          <InventoryEmptyState
            illustrationScene="empty-no-purchase-orders"
            title={t.vendorEmpty}
            subtitle="Add suppliers you buy ingredients from."
          />
        }
        keyExtractor={({ _id }) => _id}
        renderItem={({ item }) => <VendorCard vendor={item} onOpen={open} />}
      />
      <InventoryFab accessibilityLabel={t.navVendors} onPress={add} />
    </InventoryScreenShell>
  );
}

/**
 * A component of its own, so that a change in the waiting writes redraws these rows and not the
 * whole list. The figures beside it count loaded vendors only.
 */
function WaitingVendors() {
  const waiting = useWaitingNew('/vendors');
  // The values go through `textOf` before they are shown, and the address is left out.
  const rows = waiting.map(({ id, name, phone }) => ({
    id: textOf(id),
    label: textOf(name),
    value: textOf(phone),
  }));
  return <WaitingRows rows={rows} />;
}

/**
 * Empty details leave no stray separator: a phone '555' with the address 'Main Road' gives '555 ·
 * Main Road', the phone alone gives '555', and with neither the fallback text appears. The footer
 * with the WhatsApp button needs a phone, but of any length, while the form offers that button
 * from 8 characters on. The signed-in user is read at the tap, so cards needn't be drawn anew when
 * it changes.
 */
function VendorCard({ vendor, onOpen }: { vendor: Vendor; onOpen: (vendor: Vendor) => void }) {
  const { t } = useTranslation();
  const { name, phone, address } = vendor;
  return (
    <InventoryListCard
      icon="business-outline"
      title={name}
      meta={[phone, address].filter(Boolean).join(' · ') || 'No contact details'}
      onPress={() => onOpen(vendor)}
      footer={
        phone && (
          <View style={styles.footer}>
            <View style={styles.phone}>
              <Icon name="call-outline" size={IconSize.sm} color={Colors.textSecondary} />
              <Text style={styles.number}>{phone}</Text>
            </View>
            <WhatsAppButton
              label={t.vendorWhatsApp}
              accessibilityLabel={`${t.vendorWhatsApp} ${name}`}
              onPress={() => void openVendorWhatsApp(vendor, useAuthStore.getState().user)}
            />
          </View>
        )
      }
    />
  );
}

/**
 * The phone part grows and so pushes the button to the far end. On a narrow card the button wraps
 * below it, and a long number shrinks within its row.
 */
const styles = StyleSheet.create({
  footer: { flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: Space[2] },
  phone: { flexDirection: 'row', flexGrow: 1, alignItems: 'center', gap: Space[2] },
  number: { ...Type.body, flexShrink: 1, color: Colors.textSecondary },
});
