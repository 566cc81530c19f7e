/*
 * Lists further areas of the hub as rows. Only the reviews row leads anywhere, to
 * `ReviewsManagement`; the other rows carry a hint that they are coming next.
 */
import { useNavigation } from '@react-navigation/native';
import { Page } from '@/components/Page';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { Intro } from '../Intro';

/**
 * A row becomes a link through its `onPress`, as the last one shows. The name passed to `navigate`
 * has to be a route that the app's navigators know, which need not be one of the customer routes.
 */
export function HubMore() {
  const navigation = useNavigation();
  return (
    <Page>
      <Intro title="More" line="Mess, wallet, marketing & reports — same APIs, mobile-first" />
      <RowGroup>
        <Row
          icon="restaurant-outline"
          label="Mess / Tiffin / Hostel"
          hint="Attendance & subscriptions — coming next"
        />
        <Row icon="wallet-outline" label="Wallet" hint="Recharge, due & history — coming next" />
        <Row icon="megaphone-outline" label="Marketing" hint="Birthday & inactive campaigns — coming next" />
        <Row icon="document-text-outline" label="Reports" hint="PDF & WhatsApp share — coming next" />
        <Row
          icon="star-outline"
          label="Reviews"
          hint="Guest feedback QR"
          onPress={() => navigation.navigate('ReviewsManagement')}
        />
      </RowGroup>
    </Page>
  );
}
