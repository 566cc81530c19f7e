import { TabScreenHeader } from '@/screens/frame/TabScreenHeader';

export function BillingTabHeader() {
  return <TabScreenHeader tabName="Billing" />;
}
