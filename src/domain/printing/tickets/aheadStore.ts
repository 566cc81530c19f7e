import type { KotLine } from '@/domain/orders/types';
import { storedList } from '@/platform/storedList';
import { devWarn } from '@/platform/telemetry';
import {
  type AccountStamp,
  currentAccountStamp,
  isSameAccount,
  isSameRestaurant,
} from '@/server/session/accountStamp';
import { msSince } from '@/utils/msSince';
import { isRecord, readText } from '@/utils/serverValues';
import type { QrKotDispatchKey, TicketKind } from './types';

/** A ticket that staff have printed before they accepted what is on it. */
export interface TicketAhead {
  /** The key under which the server lists the ticket once the order is accepted. */
  dispatchKey: QrKotDispatchKey;
  kotType: TicketKind;
  orderId: string;
  orderLabel: string;
  tokenNumber: string;
  tableName: string;
  customerName: string;
  lines: readonly KotLine[];
  /** The server's ids of the lines. */
  lineIds: readonly string[];
  account: AccountStamp | null;
  printedAt: number;
  /** When this device heard that the order was accepted; 0 while it waits, as far as is known. */
  acceptedAt: number;
}

/** Nobody cooks by a ticket that is older. */
const OLDEST_MS = 4 * 3_600_000;

const stored = storedList<TicketAhead>({
  key: 'tavolex-tickets-before-acceptance-v1',
  read: (list) => (Array.isArray(list) ? list.filter(isTicket) : []),
  ignoresBrokenText: true,
});

const isTicket = (entry: unknown): entry is TicketAhead =>
  isRecord(entry) && readText(entry.dispatchKey) !== '' && Array.isArray(entry.lines);

const isRecent = ({ printedAt }: TicketAhead) => msSince(printedAt) < OLDEST_MS;

async function change(make: (list: readonly TicketAhead[]) => readonly TicketAhead[]): Promise<void> {
  await stored
    .update(make)
    .catch((error) => devWarn('The tickets printed before acceptance could not be stored', error));
}

/** The tickets of the signed-in restaurant, of one order if it is named. */
export async function ticketsAhead(orderId = ''): Promise<readonly TicketAhead[]> {
  const list = await stored.load().catch((): TicketAhead[] => []);
  const present = currentAccountStamp();
  return list.filter(
    (ticket) =>
      isRecent(ticket) &&
      (isSameRestaurant(ticket.account, present) || isSameAccount(ticket.account, present)) &&
      (!orderId || ticket.orderId === orderId),
  );
}

export const findTicketAhead = async (key: QrKotDispatchKey): Promise<TicketAhead | undefined> =>
  (await ticketsAhead()).find(({ dispatchKey }) => dispatchKey === key);

/** Stores the ticket in place of the one under `key`, by default its own. */
export const keepTicketAhead = (ticket: TicketAhead, key = ticket.dispatchKey) =>
  change((list) => [
    ...list.filter(
      (one) => isRecent(one) && one.dispatchKey !== key && one.dispatchKey !== ticket.dispatchKey,
    ),
    ticket,
  ]);

export const forgetTicketAhead = (key: QrKotDispatchKey) =>
  change((list) => list.filter(({ dispatchKey }) => dispatchKey !== key));
