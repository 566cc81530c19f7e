import { TabTitle } from './TabTitle';
import { TicketBoard } from './TicketBoard';

/** For a tablet on the wall. */
export const KdsTab = () => (
  <TicketBoard size="large" head={<TabTitle title="KDS" />} empty="Kitchen display is clear" />
);
