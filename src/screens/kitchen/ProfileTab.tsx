/*
 * Shows the signed-in user's details from the auth store and offers the logout. The role is a
 * fixed text, and an empty or missing name gives 'Kitchen Staff' too.
 */
import { Button } from '@/components/Button';
import { Page } from '@/components/Page';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { kitchenNameOf } from '@/domain/kitchen/orderEvent';
import { signOut } from '@/domain/sync/signOut';
import { useAuthStore } from '@/server/session/authStore';
import { restaurantNameOf } from './restaurantName';
import { TabTitle } from './TabTitle';

export function ProfileTab() {
  // Picks the user alone, so other changes in the store don't redraw the tab.
  const user = useAuthStore((store) => store.user);
  return (
    <Page>
      <TabTitle title="Profile" />
      <RowGroup>
        <Row label="Name" value={user?.name || 'Kitchen Staff'} />
        <Row label="Role" value="Kitchen Staff" />
        <Row label="Kitchen Name" value={kitchenNameOf(user)} />
        <Row label="Restaurant" value={restaurantNameOf(user)} />
      </RowGroup>
      <Button label="Logout" variant="destructive" fullWidth onPress={() => void signOut()} />
    </Page>
  );
}
