/*
 * Puts the billing header into the frame `TabHeaderHost`, for use as a tab's header.
 */
import { BillingPosHeader } from '@/screens/billing/header/BillingPosHeader';
import { TabHeaderHost } from '@/screens/frame/TabHeaderHost';

export function BillingTabHeader() {
  return (
    <TabHeaderHost>
      <BillingPosHeader />
    </TabHeaderHost>
  );
}
