import { type TSchema, Type } from '@sinclair/typebox';
import { FilledText, OneOf } from '../core/schemas';

const Maybe = <T extends TSchema>(schema: T) => Type.Optional(Type.Union([schema, Type.Null()]));
const Text = Maybe(Type.String({ maxLength: 2000 }));
const Amount = Maybe(Type.Number({ minimum: 0, maximum: 1e9 }));
export const Time = Maybe(Type.Union([Type.Number(), Type.String()]));

export const SentLines = Type.Array(
  Type.Object({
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

/** For lines that may arrive late: when they were ordered, whether their ticket was printed, and on which printer. */
const Sent = {
  createdAt: Time,
  kotPrinted: Type.Optional(Type.Boolean()),
  kotPrinter: Type.Optional(Type.String({ maxLength: 200 })),
};

export const AddedItems = Type.Object({ items: SentLines, ...Sent });

export const Method = OneOf('cash', 'upi', 'card');

export const NewOrder = Type.Object({
  clientOrderId: Text,
  orderType: OneOf('dine-in', 'counter', 'takeaway', 'pre-order', 'delivery'),
  tableId: Text,
  items: SentLines,
  paymentMethod: Maybe(Method),
  paymentStatus: Maybe(OneOf('paid', 'pending')),
  totalAmount: Amount,
  discountAmount: Amount,
  gstEnabled: Maybe(Type.Boolean()),
  ...Sent,
  skipStockDeduction: Maybe(Type.Boolean()),
  customerName: Text,
  customerPhone: Text,
  customerEmail: Text,
  customerNotes: Text,
  scheduledAt: Time,
  manualPreOrder: Maybe(Type.Boolean()),
  preOrderSource: Text,
  preOrderFulfillmentType: Text,
  deliveryAddress: Text,
  deliveryLandmark: Text,
  deliveryPincode: Text,
  guestCount: Maybe(Type.Number({ minimum: 0, maximum: 1e5 })),
  vehicleNumber: Text,
  fulfillmentNotes: Text,
});
