import { type Cart, readCart, useCartStore } from '@/domain/cart/cartStore';
import { withoutPictures } from '@/domain/cart/lines';
import {
  holdUnsoldOrder,
  putActiveHoldBack,
  takeActiveHold,
  useHoldOrderStore,
} from '@/domain/holds/holdOrderStore';
import { deleteHoldOnServer } from '@/domain/holds/serverCopy';
import type { HoldOrder } from '@/domain/holds/types';
import { refreshStock } from '@/domain/inventory/refreshStock';
import { destinationOf } from '@/domain/orders/rules/destination';
import {
  extractCreateOrderError,
  type OrderStockError,
  parseOrderStockError,
} from '@/domain/orders/stockErrors';
import type { CreateOrderPayload } from '@/domain/orders/types';
import { afterOrderCreated } from '@/domain/orders/writes';
import { heldNameOf } from '@/domain/preorders/drafts';
import { usePosSettingsStore } from '@/domain/settings/posSettingsStore';
import { dialogs } from '@/platform/dialogs';
import { ids } from '@/platform/ids';
import { isTillStored } from '@/platform/till';
import { withPatience } from '@/server/offline/patience';
import { currentAccountStamp } from '@/server/session/accountStamp';
import { useAuthStore } from '@/server/session/authStore';
import type { AuthUser } from '@/server/session/user';
import { entityId } from '@/utils/ids';
import { pause } from '@/utils/pause';
import { billingOfCart } from './cartBilling';
import { whatHoldLacks } from './cartMoves';
import { offlineOrderOf, reportWaiting, syncSalesSoon, useOfflineStore } from './offlineStore';
import { finishSale } from './saleEnd';
import { buildSaleRecord } from './saleRecord';
import { isOwnSale, maySendSale, type SaleAnswer, sendSale } from './saleRequests';
import { put } from './storedSales';
import type { SaleChoices, UnfinishedSale } from './types';

/*
 * A counter sale, from the tap on. The order in the cart becomes a sale at once, and the device stores it before the server
 * is asked: from then on it reaches the books, or comes back with the alert "Order failed". It also goes on when staff close
 * the checkout sheet, which only shows it. The sheet is made of:
 * - `useCheckoutSale`: checks and starts the sale, gives the `sale` to draw while the cart is empty, and the shortage for
 *   which the server refused one;
 * - `billingOfCart` gives the amounts, `useNextBillNumberStore` the number of the next bill, `useSalePrintStore` what
 *   prints now, `cartMoves.ts` holds, splits and merges.
 */

/** The sale and all that it took with it: if the server refuses the sale, cart and held order are put back. */
interface Tap {
  sale: UnfinishedSale;
  record: CreateOrderPayload & { clientOrderId: string };
  cart: Cart;
  hold: HoldOrder | null;
  user: AuthUser | null;
}

interface SaleRefusal {
  /** Null: refused for another reason than a shortage. */
  stockError: OrderStockError | null;
}

export interface StartedSale {
  sale: UnfinishedSale;
  /** Null when the sale is made: printing, and the messages about it, follow by themselves. Never rejects. */
  answered: Promise<SaleRefusal | null>;
}

/**
 * Sells what is in the cart; null when it is empty, as at the second of two taps. Ask `findSaleObstacle` first. `taxedFor`:
 * the user with whose tax settings the amount was worked out that the guest was told.
 */
export function startSale(
  choices: SaleChoices,
  taxedFor: AuthUser | null = useAuthStore.getState().user,
): StartedSale | null {
  const cart = readCart();
  const lines = cart.items.filter((line) => entityId(line.menuItem));
  if (lines.length === 0) return null;

  // No `await` from here to the end: the cart could change after the sale was read from it.
  const { user } = useAuthStore.getState();
  const sale = readSale(cart, choices, taxedFor);
  const record = buildSaleRecord(sale, cart);
  const hold = takeActiveHold();
  useCartStore.getState().clearCart();
  useOfflineStore.setState(({ offlineOrders, unfinished, awaited }) => ({
    offlineOrders: put(offlineOrders, { ...offlineOrderOf(record), billing: sale.billing }),
    unfinished: [...unfinished, sale],
    awaited: new Set([...awaited, sale.id]),
  }));
  return { sale, answered: deliver({ sale, record, cart, hold, user }) };
}

function readSale(cart: Cart, choices: SaleChoices, taxedFor: AuthUser | null): UnfinishedSale {
  const { orderType, items, customer, orderNotes, selectedTable, idEnd } = cart;
  const id = ids.uuid();
  const { kotEnabled, whatsappReceiptEnabled } = usePosSettingsStore.getState();
  return {
    id: idEnd ? id.slice(0, -idEnd.length) + idEnd : id,
    timestamp: Date.now(),
    account: currentAccountStamp(),
    orderType: orderType === 'dine-in' ? 'counter' : orderType,
    lines: items.map(withoutPictures),
    billing: billingOfCart(cart, taxedFor),
    customer,
    orderNotes,
    selectedTable,
    ...(orderType === 'pre-order' && {
      scheduledAtIso: cart.scheduledAtIso,
      fulfillmentNotes: cart.preOrderFulfillmentDetails.fulfillmentNotes,
      destination: destinationOf({
        ...cart.preOrderFulfillmentDetails,
        preOrderFulfillmentType: cart.preOrderFulfillmentType ?? undefined,
      }),
    }),
    choices: {
      ...choices,
      printKot: choices.printKot && kotEnabled,
      sendReceipt: choices.sendReceipt && whatsappReceiptEnabled,
    },
    holdId: useHoldOrderStore.getState().activeHoldId,
    printed: [],
  };
}

async function deliver(tap: Tap): Promise<SaleRefusal | null> {
  const { sale, hold } = tap;
  await isTillStored();
  const answer = await attempt(tap);
  if (answer.outcome === 'refused' && isOwnSale(sale)) return takeBack(tap, answer.error);

  // The sale is made: from here on nothing puts it back into the cart.
  const isBooked = answer.outcome === 'booked';
  useOfflineStore.setState(({ offlineOrders, awaited }) => ({
    offlineOrders: isBooked ? offlineOrders.filter(({ id }) => id !== sale.id) : offlineOrders,
    awaited: without(awaited, sale.id),
  }));
  if (isOwnSale(sale)) {
    if (hold) deleteHoldOnServer(hold.id);
    if (isBooked) afterOrderCreated(tap.record, answer.order);
  }
  if (!isBooked) {
    reportWaiting(tap.record);
    syncSalesSoon();
  }
  void finishSale(sale, isBooked ? { order: answer.order } : null, tap.user);
  return null;
}

const ATTEMPTS = 2;
const PAUSE_MS = 1_500;

const UNKNOWN: SaleAnswer = { outcome: 'unknown' };

/** Longer than at tables: only the server knows the bill's number, and a slow line isn't a dead one. */
const LONGEST_WAIT_MS = 8_000;

/**
 * Guest and kitchen don't wait long for an answer, nor at all while the server is out of reach: the papers are printed, and
 * the sale is sent later.
 */
async function attempt(tap: Tap): Promise<SaleAnswer> {
  let isOver = false;
  const answer = await withPatience(
    askServer(tap, () => isOver),
    LONGEST_WAIT_MS,
  ).catch(() => UNKNOWN);
  isOver = true;
  return answer;
}

async function askServer({ sale, record }: Tap, isOver: () => boolean): Promise<SaleAnswer> {
  for (let count = 1; ; count++) {
    if (isOver() || !maySendSale(sale)) return UNKNOWN;
    const answer = await sendSale(record, sale.account);
    if (answer.outcome !== 'unknown' || count === ATTEMPTS) return answer;
    await pause(PAUSE_MS);
  }
}

/**
 * The server refuses the sale. Its lines go back into the cart or, if the next guest's order is in there, to the held
 * orders.
 */
async function takeBack({ sale, cart, hold }: Tap, error: unknown): Promise<SaleRefusal> {
  const isGone = ({ id }: { id: string }) => id === sale.id;
  useOfflineStore.setState(({ offlineOrders, unfinished, awaited }) => ({
    offlineOrders: offlineOrders.filter((one) => !isGone(one)),
    unfinished: unfinished.filter((one) => !isGone(one)),
    awaited: without(awaited, sale.id),
  }));
  const isFree = isCartUntouched(cart);
  if (isFree) {
    if (hold) putActiveHoldBack(hold);
    useCartStore.setState(cart);
  } else {
    holdUnsoldOrder({ ...cart, name: heldNameOf(cart) }, hold);
  }
  await isTillStored();
  const words = [extractCreateOrderError(error)];
  if (!isFree) words.push(`Saved to held orders. ${whatHoldLacks(cart, sale.billing)}`.trim());
  void dialogs.alert('Order failed', words.join('\n\n'));
  const stockError = parseOrderStockError(error);
  // The menu on the screen still offers what has run out.
  if (stockError) refreshStock();
  return { stockError };
}

/** The next guest's order may be in the cart by now. */
function isCartUntouched({ orderType }: Cart): boolean {
  const { items, customer, selectedTable, orderNotes, ...now } = readCart();
  return (
    items.length === 0 &&
    now.orderType === orderType &&
    !customer &&
    !selectedTable &&
    !orderNotes &&
    !now.scheduledAtIso &&
    !now.preOrderSetupComplete
  );
}

const without = (awaited: ReadonlySet<string>, gone: string): ReadonlySet<string> =>
  new Set([...awaited].filter((id) => id !== gone));
