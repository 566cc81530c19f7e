import { TabTitle } from './TabTitle';
import { TicketBoard } from './TicketBoard';

/** The orders in large letters, for a tablet on the kitchen's wall. */
export const KdsTab = () => (
  <TicketBoard size="large" head={<TabTitle title="KDS" />} empty="Kitchen display is clear" />
);
