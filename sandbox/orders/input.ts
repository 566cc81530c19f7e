import { type Static, Type } from '@sinclair/typebox';
import { FilledText, OneOf } from '../core/schemas';

const Text = Type.Optional(Type.String({ maxLength: 2000 }));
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
    notes: Text,
    name: Text,
    snapshotName: Text,
    customName: Text,
    price: Amount,
    snapshotPrice: Amount,
  }),
  { minItems: 1, maxItems: 500 },
);
export type SentLine = Static<typeof SentLines>[number];

/** For lines that may arrive late: when they were ordered, whether their ticket was printed, and on which printer. */
const Sent = {
  createdAt: Time,
  kotPrinted: Flag,
  kotPrinter: Type.Optional(Type.String({ maxLength: 200 })),
};

/** `customerNotes`: what the kitchen has to know of these lines, too. A guest's can be long, and must not keep dishes out. */
export const AddedItems = Type.Object({
  items: SentLines,
  ...Sent,
  customerNotes: Type.Optional(Type.String()),
});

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
  customerNotes: Text,
  scheduledAt: Time,
  manualPreOrder: Flag,
  preOrderSource: Text,
  preOrderFulfillmentType: Text,
  deliveryAddress: Text,
  deliveryLandmark: Text,
  deliveryPincode: Text,
  guestCount: Type.Optional(Type.Number({ minimum: 0, maximum: 1e5 })),
  vehicleNumber: Text,
  fulfillmentNotes: Text,
});
