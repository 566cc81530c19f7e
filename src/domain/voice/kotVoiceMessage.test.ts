/*
 * Pins the exact wording of the spoken sentences in Hindi and English. The first table feeds
 * structured orders to the builder, the second test feeds it the loose fields of a push message,
 * and the last checks how table labels and raw order lines are cleaned before they reach either.
 * Since whole strings are compared, a changed comma, space or danda fails here too.
 */
import {
  buildKotVoiceMessage,
  buildKotVoiceMessageFromFcm,
  itemLinesFromPayload,
  tableNumberForVoice,
} from './kotVoiceMessage';

const items = (...lines: [string, number][]) => lines.map(([name, qty]) => ({ name, qty }));
/**
 * One line more than a summary reads out, so that the ending about other items appears.
 */
const four = items(['Lassi', 3], ['Papad', 1], ['Naan', 2], ['Salad', 1]);
/**
 * The quantities 1 to 8 add up to 36. The first seven lines, the fewest that are counted instead
 * of read out, add up to 28.
 */
const eight = items(...Array.from({ length: 8 }, (_, i): [string, number] => [`Item${i + 1}`, i + 1]));

test.each<[Parameters<typeof buildKotVoiceMessage>[0], string]>([
  [
    {
      kind: 'qr_new',
      lang: 'hi',
      tableNumber: 'T4',
      customerName: 'Guest',
      items: items(['Dal Makhani', 2]),
    },
    'नया क्यूआर ऑर्डर प्राप्त हुआ है। टेबल नंबर 4। दो Dal Makhani। कृपया ऑर्डर देखें।',
  ],
  [
    { kind: 'qr_new', lang: 'hi', customerName: 'Asha', items: eight.slice(0, 7) },
    'नया क्यूआर ऑर्डर प्राप्त हुआ है ग्राहक Asha। कुल 28 आइटम का ऑर्डर प्राप्त हुआ है। मुख्य आइटम Item1 और Item2। कृपया के ओ टी देखें।',
  ],
  [
    { kind: 'qr_new', lang: 'en', tableNumber: 'Table 7', items: items(['Veg Biryani', 1], ['Raita', 2]) },
    'New QR order received। table number 7। one Veg Biryani and two Raita।',
  ],
  [
    { kind: 'qr_new', lang: 'en', customerName: 'Asha' },
    'New QR order received from Asha। please check the order।',
  ],
  [
    { kind: 'qr_addon', lang: 'en', tableNumber: '5', items: four },
    'Additional order received from table number 5। three Lassi, one Papad, and two Naan, and other items।',
  ],
  [
    { kind: 'qr_addon', lang: 'hi', tableNumber: '5', items: four },
    'टेबल नंबर 5 से अतिरिक्त ऑर्डर प्राप्त हुआ है। तीन Lassi, एक Papad, दो Naan, तथा अन्य आइटम।',
  ],
  [
    { kind: 'waiter', lang: 'en', tableNumber: '12', items: eight },
    'New order entered by staff। table number 12। order received for 36 items in total. Main items Item1 and Item2. Please check the KOT।',
  ],
  [
    { kind: 'cancel_request', lang: 'en', tableNumber: 'T4', customerName: 'Asha', items: four },
    'customer Asha at table number 4 wants to cancel the order।',
  ],
  [
    { kind: 'cancel_request', lang: 'hi', tableNumber: 'T4', customerName: 'Guest' },
    'टेबल नंबर 4। ग्राहक ऑर्डर रद्द करना चाहते हैं।',
  ],
  [
    { kind: 'counter', lang: 'en', customerName: 'Walk-in', items: items(['Tea', 12]) },
    'New counter order received। 12 Tea।',
  ],
  [
    { kind: 'qr_new', lang: 'en', tableNumber: 'Takeaway', items: items(['Raita', 2]) },
    'New QR order received। two Raita।',
  ],
  [{ kind: 'qr_addon', lang: 'hi', tableNumber: 'Delivery' }, 'अतिरिक्त ऑर्डर प्राप्त हुआ है।'],
  [{ kind: 'payment', lang: 'hi', tableNumber: 'Table 3' }, 'टेबल नंबर 3 का भुगतान प्राप्त हुआ।'],
  [{ kind: 'waiter_call', lang: 'hi' }, 'टेबल से सहायता का अनुरोध।'],
  [{ kind: 'something', lang: 'hi', tableNumber: 't 3' }, 'नया ऑर्डर आया है, टेबल नंबर 3।'],
  [{ kind: 'something', lang: 'en', tableNumber: 't 3' }, 'New order received।'],
])('the sentence for %j', (input, expected) => {
  // Both flags are switched on because the builder leaves out names and items when a flag is
  // missing. The input is spread last, so a case could still set its own.
  expect(buildKotVoiceMessage({ announceCustomer: true, announceItems: true, ...input })).toBe(expected);
});

test('a push message is put into words from its fields', () => {
  const data = {
    orderEvent: 'QR_ORDER_CREATED',
    tableName: 'T5',
    customerName: 'Asha',
    itemSummary: 'दो Naan',
  };
  expect(buildKotVoiceMessageFromFcm(data)).toBe(
    'नया क्यूआर ऑर्डर प्राप्त हुआ है। टेबल नंबर 5। ग्राहक Asha। दो Naan। कृपया ऑर्डर देखें।',
  );
  // The event is matched in any case, and the flag counts as off when it arrives as the text
  // "false". The customer is missing because an addition never names one.
  expect(
    buildKotVoiceMessageFromFcm({ ...data, orderEvent: 'qr_order_add_items', announceItems: 'false' }),
  ).toBe('टेबल नंबर 5 से अतिरिक्त ऑर्डर प्राप्त हुआ है।');
  expect(buildKotVoiceMessageFromFcm({ ...data, tableName: 'Takeaway' })).not.toContain('टेबल');
  // The item summary is still in the data, but a parcel order from a push leaves it out.
  expect(buildKotVoiceMessageFromFcm({ ...data, orderEvent: 'PARCEL_ORDER', announceCustomer: false })).toBe(
    'नया पार्सल ऑर्डर प्राप्त हुआ है।',
  );
});

test('table labels and lines as people would say them', () => {
  const labels = ['Table 5', 'T7', 't 3', '12', 'Table', 'T', 'Terrace 2', 'Table T9', 'Tableau 1', null];
  // A label that is nothing but "Table" or "T" is kept, as no number would remain. "Tableau 1" and
  // "Terrace 2" merely begin like a prefix.
  expect(labels.map(tableNumberForVoice)).toEqual([
    '5',
    '7',
    '3',
    '12',
    'Table',
    'T',
    'Terrace 2',
    '9',
    'Tableau 1',
    '',
  ]);
  // 2.7 is rounded down to 2. A menu item that is only an id gives way to the snapshot name, while
  // one with an empty name doesn't, so that line is dropped, like the negative quantity and the
  // null.
  expect(
    itemLinesFromPayload([
      { menuItem: { name: 'Tea' }, quantity: 2.7 },
      { menuItem: 'id', snapshotName: 'Chai', quantity: 1 },
      { menuItem: { name: 'Lassi' }, snapshotName: 'Lassi (Large)', quantity: 1 },
      { menuItem: { name: '' }, snapshotName: 'Chai', quantity: 1 },
      { name: 'Naan', quantity: -1 },
      null,
    ]),
  ).toEqual(items(['Tea', 2], ['Chai', 1], ['Lassi (Large)', 1]));
});
