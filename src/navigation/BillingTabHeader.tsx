/*
 * Shows the shared tab header with its tab fixed to Billing.
 */
import { TabScreenHeader } from '@/components/TabScreenHeader';

export function BillingTabHeader() {
  return <TabScreenHeader tabName="Billing" />;
}
