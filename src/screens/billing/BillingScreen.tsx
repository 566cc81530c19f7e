import { useEffect, useMemo, useState } from 'react';
import { StyleSheet, Text, useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { whenListsRest } from '@/components/listRest';
import { OptionSheet } from '@/components/OptionSheet';
import { useIsLowWindow, useTabletLayoutBreakpoint } from '@/components/useTabletLayout';
import { useBillingSearchStore } from '@/domain/billing/billingSearchStore';
import { usePosUiStore } from '@/domain/billing/posUiStore';
import { countByCategory } from '@/domain/menu/categories';
import { getMenuItemVariants, menuItemNeedsCustomization } from '@/domain/menu/options';
import { prepareMenuSearch } from '@/domain/menu/search';
import type { MenuItem } from '@/domain/menu/types';
import { useCategoryChipsList, useMenuItems } from '@/domain/menu/useMenu';
import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { useTablesInUse } from '@/domain/tables/useTables';
import { noteUncovered } from '@/platform/secondTap';
import { ReviewOrderModal } from '@/screens/checkout/ReviewOrderModal';
import { DineInCartSheet } from '@/screens/dineIn/DineInCartSheet';
import { LastQrVoiceButton } from '@/screens/tables/LastQrVoiceButton';
import { TablePickerModal } from '@/screens/tables/TablePickerModal';
import { useAuthStore } from '@/server/session/authStore';
import { getRestaurantId } from '@/server/session/authUser';
import { Colors, Type } from '@/theme';
import { addToOrder } from './addToOrder';
import { BillingCategoryStrip } from './BillingCategoryStrip';
import { BillingQuickPicksRow } from './BillingQuickPicksRow';
import { BillingScreenFooter } from './BillingScreenFooter';
import { BILLING_CART_SIDEBAR_WIDTH, BillingCartSidebar } from './CartSidebar';
import { GuestQrBanner } from './GuestQrBanner';
import { billingGridLayout } from './grid/gridLayout';
import { MenuGrid } from './grid/MenuGrid';
import type { DishActions } from './ItemCard';
import { MenuItemCustomizeSheet } from './MenuItemCustomizeSheet';
import { MenuItemDetailSheet } from './MenuItemDetailSheet';
import { MenuFoot, MenuStatus } from './MenuStatus';
import { arrangeMenu, pickQuickPicks, SORT_OPTIONS, type SortKey } from './menuOrder';
import { useMarkAvailable } from './useMarkAvailable';

const SIDEBAR_FROM_WIDTH = 720;
/** So that the menu doesn't move when a guest orders: the banner's gap, edges and two lines. */
const noticesHeight = (fontScale: number) => 8 + Math.max(48, 12 + 2 * 18 * fontScale);
/** A narrower menu saves room: the button beside the banner shows only its icon, and a category has no quick picks. */
const WIDE_MENU = 600;

/** Where orders are taken: the menu, with the present order beside or below it. */
export function BillingScreen() {
  const restaurantId = useAuthStore(({ user }) => getRestaurantId(user));
  if (restaurantId) return <Billing restaurantId={restaurantId} />;
  return (
    <View style={styles.message}>
      <Text style={styles.messageText}>No restaurant on this account. Re-login and try again.</Text>
    </View>
  );
}

function Billing({ restaurantId }: { restaurantId: string }) {
  const { width, height } = useWindowDimensions();
  const insets = useSafeAreaInsets();
  const hasSidebar = useTabletLayoutBreakpoint(width, height) && width >= SIDEBAR_FROM_WIDTH;
  const room = width - insets.left - insets.right - (hasSidebar ? BILLING_CART_SIDEBAR_WIDTH : 0);
  const [isReviewOpen, setReviewOpen] = useState(false);
  const [detailItem, setDetailItem] = useState<MenuItem | null>(null);
  const [choiceItem, setChoiceItem] = useState<MenuItem | null>(null);
  const inventoryEnabled = useAuthStore(({ user }) => isRawMaterialManagementEnabled(user));
  useTablesInUse();

  const openReview = () => setReviewOpen(true);
  return (
    <View style={[styles.screen, { paddingLeft: insets.left, paddingRight: insets.right }]}>
      <View style={styles.row}>
        <View style={styles.menu}>
          <Menu
            restaurantId={restaurantId}
            room={room}
            inventoryEnabled={inventoryEnabled}
            onChoose={setChoiceItem}
            onOpenDetails={setDetailItem}
          />
          {!hasSidebar && <BillingScreenFooter onOpenCartReview={openReview} />}
        </View>
        {hasSidebar && <BillingCartSidebar onReview={openReview} />}
      </View>
      <TablePickerModal />
      <ReviewOrderModal visible={isReviewOpen} onClose={() => setReviewOpen(false)} />
      <MenuItemCustomizeSheet
        item={choiceItem}
        inventoryEnabled={inventoryEnabled}
        onClose={() => setChoiceItem(null)}
        onAdd={addToOrder}
      />
      <MenuItemDetailSheet
        item={detailItem}
        inventoryEnabled={inventoryEnabled}
        onClose={() => setDetailItem(null)}
        onAdd={(item) => addOne(item, setChoiceItem)}
      />
      <DineInCartSheet />
    </View>
  );
}

const addOne = (item: MenuItem, onChoose: MenuProps['onChoose']) =>
  getMenuItemVariants(item).length > 0 ? onChoose(item) : addToOrder(item);

interface MenuProps {
  restaurantId: string;
  /** The width that the menu has. */
  room: number;
  inventoryEnabled: boolean;
  onChoose: (item: MenuItem) => void;
  onOpenDetails: (item: MenuItem) => void;
}

function Menu(props: MenuProps) {
  const { restaurantId, room, inventoryEnabled, onChoose, onOpenDetails } = props;
  const { height, fontScale } = useWindowDimensions();
  const isLow = useIsLowWindow();
  const [category, setCategory] = useState('All');
  const [sortKey, setSortKey] = useState<SortKey>('default');
  const search = useBillingSearchStore(({ debouncedSearch }) => debouncedSearch);
  const menu = useMenuItems(restaurantId, category === 'All' ? null : category, search);
  const { chips } = useCategoryChipsList(restaurantId);
  const { busyIds, markAvailable } = useMarkAvailable(restaurantId);
  const hasGuests = usePosUiStore((ui) => ui.guestQrPendingCount + ui.guestsElsewhereCount > 0);

  const layout = useMemo(() => billingGridLayout(room, height, fontScale), [room, height, fontScale]);
  const shown = useMemo(() => arrangeMenu(menu.items, sortKey), [menu.items, sortKey]);
  const counts = useMemo(() => countByCategory(menu.all), [menu.all]);
  const picks = useMemo(() => pickQuickPicks(menu.all, inventoryEnabled), [menu.all, inventoryEnabled]);
  const actions = useMemo<DishActions>(
    () => ({
      add: (item) => addOne(item, onChoose),
      quickAdd: (item) => (menuItemNeedsCustomization(item) ? onChoose(item) : addToOrder(item)),
      openDetails: onOpenDetails,
      markAvailable,
    }),
    [onChoose, onOpenDetails, markAvailable],
  );

  useEffect(() => whenListsRest(() => prepareMenuSearch(menu.all)), [menu.all]);

  const isWhole = search === '' && category === 'All';
  /** The category first: what was typed may be in another one. */
  const clearFilters = () => {
    // The second tap of a double tap would delete the text, too, or press a dish that has come under the finger.
    noteUncovered();
    if (category === 'All') useBillingSearchStore.getState().clearSearch();
    else setCategory('All');
  };

  const isMenuEmpty = menu.isSuccess && menu.all.length === 0;
  const strip = !isMenuEmpty && (
    <BillingCategoryStrip
      categories={chips}
      selected={category}
      onSelect={setCategory}
      counts={counts}
      total={menu.catalogTotal ?? menu.all.length}
      compact={isLow}
    />
  );
  return (
    <>
      {!isLow && strip}
      <MenuGrid
        items={shown}
        layout={layout}
        actions={actions}
        busyIds={busyIds}
        inventoryEnabled={inventoryEnabled}
        contentKey={`${category}\n${search}\n${sortKey}`}
        head={
          <>
            {/* In a low window the categories scroll away with the first dishes, to leave more room for the menu. */}
            {isLow && strip}
            <View style={[styles.notices, { minHeight: noticesHeight(fontScale) }]}>
              <GuestQrBanner />
              {search === '' && <LastQrVoiceButton compact={hasGuests && room < WIDE_MENU} />}
            </View>
            {search === '' && (category === 'All' || room >= WIDE_MENU) && !isLow && (
              <BillingQuickPicksRow items={picks} onQuickAdd={actions.quickAdd} />
            )}
            <MenuStatus isOfflineCached={menu.isOfflineCached} />
          </>
        }
        foot={
          <MenuFoot
            {...menu}
            count={shown.length}
            isMenuEmpty={isMenuEmpty}
            onClearFilters={isWhole ? undefined : clearFilters}
          />
        }
      />
      <SortSheet current={sortKey} onSelect={setSortKey} />
    </>
  );
}

function SortSheet({ current, onSelect }: { current: SortKey; onSelect: (key: SortKey) => void }) {
  const isOpen = usePosUiStore((ui) => ui.showBillingSortSheet);
  const close = usePosUiStore((ui) => ui.closeBillingSortSheet);
  return (
    <OptionSheet
      open={isOpen}
      onClose={close}
      title="Sort items"
      options={SORT_OPTIONS}
      selected={current}
      onSelect={onSelect}
    />
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  row: { flex: 1, flexDirection: 'row' },
  menu: { flex: 1 },
  notices: { flexDirection: 'row', gap: 8, marginHorizontal: 12 },
  message: { flex: 1, alignItems: 'center', justifyContent: 'center', padding: 24 },
  messageText: { ...Type.bodyMd, textAlign: 'center', color: Colors.textSecondary },
});
