import { type Static, Type } from '@sinclair/typebox';
import { FilledText, OneOf } from '../core/schemas';

const Text = Type.Optional(Type.String({ maxLength: 2000 }));
/** Of any length: dishes that are refused for their note would never arrive. */
const Note = Type.Optional(Type.String());
const Amount = Type.Optional(Type.Number({ minimum: 0, maximum: 1e9 }));
const Flag = Type.Optional(Type.Boolean());
export const Time = Type.Optional(Type.Union([Type.Number(), Type.String()]));

/** Lines as devices send them: with the name and price that stood on the screen, when they knew them. */
const SentLines = Type.Array(
  Type.Object({
    /** A dish's id, or "custom-…" for something typed by hand. */
    menuItem: FilledText,
    menuItemId: Text,
    quantity: Type.Number({ exclusiveMinimum: 0, maximum: 1e5 }),
    notes: Note,
    name: Text,
    snapshotName: Text,
    customName: Text,
    price: Amount,
    snapshotPrice: Amount,
  }),
  { minItems: 1, maxItems: 500 },
);
export type SentLine = Static<typeof SentLines>[number];

/**
 * With all lines: what the kitchen has to know of them. For those that may arrive late: when they were ordered, whether their
 * ticket was printed, and on which printer.
 */
const Sent = {
  customerNotes: Note,
  createdAt: Time,
  kotPrinted: Flag,
  kotPrinter: Type.Optional(Type.String({ maxLength: 200 })),
};

export const AddedItems = Type.Object({ items: SentLines, ...Sent });

export const Method = OneOf('cash', 'upi', 'card');

export const NewOrder = Type.Object({
  clientOrderId: Text,
  orderType: OneOf('dine-in', 'counter', 'takeaway', 'pre-order', 'delivery'),
  tableId: Text,
  items: SentLines,
  paymentMethod: Type.Optional(Method),
  paymentStatus: Type.Optional(OneOf('paid', 'pending')),
  totalAmount: Amount,
  discountAmount: Amount,
  gstEnabled: Flag,
  ...Sent,
  skipStockDeduction: Flag,
  customerName: Text,
  customerPhone: Text,
  customerEmail: Text,
  scheduledAt: Time,
  manualPreOrder: Flag,
  preOrderSource: Text,
  preOrderFulfillmentType: Text,
  deliveryAddress: Text,
  deliveryLandmark: Text,
  deliveryPincode: Text,
  guestCount: Type.Optional(Type.Number({ minimum: 0, maximum: 1e5 })),
  vehicleNumber: Text,
  fulfillmentNotes: Note,
});
