/*
 * Shows the signed-in user, the shift's sales and orders and the restaurant's identity, and leads
 * to editing the profile, changing the password and signing out. What it shows comes from the auth
 * store and the business day; each visit starts a refresh of both without waiting, so the stored
 * values are on screen meanwhile. The two sheets are opened by local flags.
 */
import { useState } from 'react';
import { Image, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Card } from '@/components/Card';
import { Icon } from '@/components/Icon';
import { Initials } from '@/components/Initials';
import { Page } from '@/components/Page';
import { Pill } from '@/components/Pill';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { SheetFor } from '@/components/SheetFor';
import { useEachVisit } from '@/components/useEachVisit';
import { useBusinessDayStore } from '@/domain/businessDay/businessDayStore';
import { useBusinessDay } from '@/domain/businessDay/useBusinessDay';
import { enrichUserRestaurantProfile } from '@/domain/restaurant/profile';
import { signOut } from '@/domain/sync/signOut';
import { useTranslation } from '@/i18n';
import { appInfo } from '@/platform/appInfo';
import { dialogs } from '@/platform/dialogs';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantOf } from '@/server/session/authUser';
import { restaurantDisplayFromUser } from '@/server/session/normalizeAuthUser';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';
import { formatRupees } from '@/utils/money';
import { readText, textOf } from '@/utils/serverValues';
import { ChangePasswordSheet } from './ChangePasswordSheet';
import { ProfileEditSheet } from './ProfileEditSheet';
import { getInitials, shiftDateLabel } from './profileWords';

export function ProfileScreen() {
  const { t } = useTranslation();
  const user = useAuthStore((store) => store.user);
  // Without `dayTotals` both shift rows show a dash, whereas totals that lack a number show zero.
  // A dash thus means "not known" and a zero "nothing yet".
  const { businessDate, dayTotals, isReady } = useBusinessDay();
  const [isEditing, setEditing] = useState(false);
  // This flag goes to a sheet that stays mounted, which is what keeps its typed text while it is
  // closed. The edit sheet is drawn through `SheetFor` instead, with `isEditing` as its subject.
  const [isPasswordOpen, setPasswordOpen] = useState(false);
  useEachVisit(() => {
    // `enrichUserRestaurantProfile` must come after the refresh, as it gets the refresh's result.
    void useAuthStore.getState().refreshUser().then(enrichUserRestaurantProfile);
    // `ensure: false`, because looking at the profile mustn't open a new business day.
    void useBusinessDayStore.getState().fetchCurrentDay({ ensure: false });
  });

  // An empty staff role falls back to `user.role`, which is shown as it stands. A staff role
  // "cashier" appears as "CASHIER"; with none and the role "manager", "manager" appears. If both
  // are empty the pill says "Admin" and the permissions row shows a dash.
  const staffRole = readText(user?.staffRole).toUpperCase();
  const restaurant = restaurantOf(user);
  const { name, logoUri } = restaurantDisplayFromUser(user);
  // The number may be stored under one of several keys. They are tried in this order and the first
  // text that isn't empty wins: with an empty `gstNumber` and "A1" in `gstin`, the row shows "A1".
  // If none has a text the result is undefined and the row is left out.
  const gstNumber = ['gstNumber', 'gstin', 'gst_number', 'GSTIN']
    .map((key) => textOf(restaurant?.[key]))
    .find(Boolean);
  // The rejection is caught here, because the button calls `leave` with `void` and nothing else
  // would handle it.
  const leave = () => signOut().catch(() => dialogs.alert('Sign out', 'Something went wrong.'));

  // `LogoRow` has the logo's address as its key, so a new address mounts a new row. The version
  // line uses `||` after trimming, so a blank version falls back to the native one, then to a
  // dash.
  return (
    <Page>
      <Card>
        <View style={styles.person}>
          <Initials size={72} letters={getInitials(user?.name, user?.email)} picture={user?.profilePicture} />
          <Text style={styles.name}>{user?.name || 'Authorized staff'}</Text>
          <Text style={styles.text}>{user?.email || 'Authenticated user'}</Text>
          <View>
            <Pill
              label={staffRole || user?.role || 'Admin'}
              look={{ bg: Colors.primarySubtle, fg: Colors.primaryPressed }}
            />
          </View>
          <Button variant="secondary" label="Edit profile" onPress={() => setEditing(true)} />
        </View>
      </Card>
      <RowGroup title="Security">
        <Row icon="key-outline" label="Change password" onPress={() => setPasswordOpen(true)} />
      </RowGroup>
      <RowGroup title="Shift">
        <Row
          label={`Shift sales (${shiftDateLabel(businessDate)})`}
          value={isReady && dayTotals ? formatRupees(dayTotals.totalSales ?? 0) : '—'}
        />
        <Row label="Orders processed" value={dayTotals ? String(dayTotals.totalOrders ?? 0) : '—'} />
      </RowGroup>
      <RowGroup title="Restaurant identity">
        <Row label={name || 'Main branch'} />
        {gstNumber ? <Row label="GST (GSTIN)" value={gstNumber} /> : null}
        {logoUri ? <LogoRow key={logoUri} uri={logoUri} /> : null}
        <Row label="Role & permissions" value={staffRole || user?.role || '—'} />
      </RowGroup>
      <Text style={styles.text}>{t.profilePosToolsHint}</Text>
      <Button variant="destructive" label="Sign out" onPress={() => void leave()} />
      <Text style={[styles.text, styles.centred]}>
        {`TAVOLEX · v${appInfo.version?.trim() || appInfo.nativeVersion || '—'}`}
      </Text>
      <ChangePasswordSheet open={isPasswordOpen} onClose={() => setPasswordOpen(false)} />
      <SheetFor subject={isEditing}>
        {(_isEditing, sheet) => <ProfileEditSheet {...sheet} onClose={() => setEditing(false)} />}
      </SheetFor>
    </Page>
  );
}

function LogoRow({ uri }: { uri: string }) {
  // Set once the image fails to load and never set back, so the placeholder stays for as long as
  // this row is mounted. Without the key given by the parent, one broken logo would also hide its
  // working successor.
  const [isFailed, setFailed] = useState(false);
  return (
    <View style={styles.logoRow}>
      {isFailed ? (
        <View style={[styles.logo, styles.noLogo]}>
          <Icon name="storefront-outline" size={IconSize.md} color={Colors.textHint} />
        </View>
      ) : (
        <Image source={{ uri }} onError={() => setFailed(true)} style={styles.logo} />
      )}
      <Text style={styles.text}>{isFailed ? 'Logo unavailable' : 'Restaurant logo'}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  person: { alignItems: 'center', gap: Space[2] },
  name: { ...Type.h3, fontWeight: FontWeight.bold, textAlign: 'center', color: Colors.textPrimary },
  text: { ...Type.body, color: Colors.textSecondary },
  centred: { textAlign: 'center' },
  logoRow: { flexDirection: 'row', alignItems: 'center', gap: Space[3], paddingVertical: Space[3] },
  logo: { width: 48, height: 48, borderRadius: BorderRadius.md },
  noLogo: { alignItems: 'center', justifyContent: 'center', backgroundColor: Colors.surfaceMuted },
});
