/*
 * Checks bills and kitchen tickets by a round trip: a composer turns sample data into a ticket and
 * then into printer bytes, and a reader turns those bytes back into the paper that comes out. The
 * tests look at the rows of that paper, so layout, wrapping and encoding are covered together.
 * They share one composer and one sample bill, which they spread and override but never change.
 * Each ticket passes through `printed`, which also holds it to a single cut and to bytes that the
 * reader can explain.
 */
import { EscPosReader, type Paper } from '@sandbox/printers/escposReader';
import { readFontFile } from '@sandbox/printers/fontFiles';
import { codesOf, textOf } from '@sandbox/printers/receipt';
import { Composer, type Ticket } from './composer';
import type { BillPreviewParams, KotPreviewParams } from './types';
import { Typesetter } from './typesetter';

const composer = new Composer(async () => new Typesetter(readFontFile));
/**
 * The offset pins the instant whatever zone the machine runs in. Kitchen tickets without
 * `orderedAt` show it as "8:42 pm".
 */
const PRINTED_AT = new Date('2025-07-23T20:42+05:30');

/** What a printer makes of a ticket's bytes. */
async function printed(ticket: Ticket): Promise<Paper> {
  const papers: Paper[] = [];
  const reader = new EscPosReader((paper) => papers.push(paper));
  reader.push(Buffer.from(await composer.encode(ticket)));
  reader.end();
  // One ticket must come out as exactly one paper, which is also what makes `papers[0]!` below
  // sound. The single cut and the empty `unknown` are checked for every ticket here, so a text
  // that slips a command in fails even where its test states nothing about it.
  expect(papers).toHaveLength(1);
  expect(papers[0]).toMatchObject({ cuts: 1, unknown: [] });
  return papers[0]!;
}

const printedBill = async (bill: BillPreviewParams) => printed(await composer.bill(bill));
const printedKot = async (kot: KotPreviewParams) => printed(await composer.kot(kot, PRINTED_AT));
const rowsOf = (paper: Paper) => textOf(paper).split('\n');

/**
 * The items come to 2 x 280 + 440 = 1,000, the figure that the discounts, taxes and charges in the
 * tests start from. The total of 945 belongs to the first test's discount of 100 and tax of 45, so
 * a test of other amounts has to bring its own total.
 */
const BILL: BillPreviewParams = {
  paperWidth: 32,
  shopName: 'Chandanvela Rasoi',
  gstNumber: '27ABCDE1234F1Z5',
  receiptType: 'tax_invoice',
  billNumber: 'INV-142',
  tableName: 'T5',
  orderType: 'DINE_IN',
  dateTime: '23 Jul, 08:42\u202fpm',
  items: [
    { name: 'Paneer Butter Masala', quantity: 2, price: 280, notes: 'no onion' },
    { name: 'Masala Dosa with Podi', quantity: 1, price: 440 },
  ],
  totalAmount: 945,
  thankYouMessage: 'Thank you!\nVisit again',
};

test('a bill leads from the items over discount and tax to the total, in columns', async () => {
  const paper = await printedBill({
    ...BILL,
    discountAmount: 100,
    subtotal: 900,
    taxAmount: 45,
    gstBreakdown: { taxable: 900, cgst: 22.5, sgst: 22.5, igst: 0, totalGst: 45, gstPercent: 5 },
  });
  // A name has 20 columns on this width: the first dish fills them exactly, while the second needs
  // 21 and wraps with an indent of two. The amounts run 1,000 - 100 = 900, then 5% tax as two
  // halves of 22.50, which makes 945. The narrow no-break space in the time must come out as a
  // plain one.
  expect(rowsOf(paper)).toEqual([
    '       Chandanvela Rasoi',
    '     GSTIN 27ABCDE1234F1Z5',
    '--------------------------------',
    '          TAX INVOICE',
    'Bill INV-142            Table T5',
    '23 Jul, 08:42 pm',
    '--------------------------------',
    'Item                 Qty  Amount',
    '--------------------------------',
    'Paneer Butter Masala   2  560.00',
    '  @ 280.00',
    '  - no onion',
    'Masala Dosa with       1  440.00',
    '  Podi',
    '--------------------------------',
    'Items total             1,000.00',
    'Discount                 -100.00',
    'Subtotal                  900.00',
    'CGST 2.5%                  22.50',
    'SGST 2.5%                  22.50',
    '================================',
    'TOTAL                  Rs.945.00',
    '================================',
    '',
    '           Thank you!',
    '          Visit again',
  ]);
  // `textOf` gives a plain string, so weight and height have to be checked on the paper's own row.
  const total = paper.rows.find((row) => row.kind === 'text' && row.text.startsWith('TOTAL'));
  expect(total).toMatchObject({ bold: true, tall: true });
});

// Each case overrides amounts and lists the rows between the items and the total. The items stay
// at 1,000, so a subtotal of 1,000 beside a delivery of 30 means that the delivery is untaxed and
// follows the tax: 1,000 + 50 + 30 = 1,080. A subtotal of 1,030 means that it is taxed: 1,030 +
// 51.50 = 1,081.50, rounded to 1,082.
test.each<[string, Partial<BillPreviewParams>, string[]]>([
  [
    'tax inside the prices',
    { totalAmount: 1000, subtotal: 952.38, taxAmount: 47.62, gstBreakdown: null },
    ['Taxable value             952.38', 'GST                        47.62', '='.repeat(32)],
  ],
  [
    'tax of another state',
    {
      totalAmount: 1050,
      subtotal: 1000,
      gstBreakdown: { taxable: 1000, cgst: 0, sgst: 0, igst: 50, totalGst: 50, gstPercent: 5 },
    },
    ['Subtotal                1,000.00', 'IGST 5%                    50.00', '='.repeat(32)],
  ],
  [
    'tax of which only the sum is known',
    {
      totalAmount: 1050,
      subtotal: 1000,
      gstBreakdown: { taxable: 1000, cgst: 0, sgst: 0, igst: 0, totalGst: 50, gstPercent: 5 },
    },
    ['Subtotal                1,000.00', 'GST 5%                     50.00', '='.repeat(32)],
  ],
  ['no tax', { totalAmount: 1000, subtotal: 1000, taxAmount: 0 }, []],
  [
    'a delivery',
    { totalAmount: 1080, subtotal: 1000, taxAmount: 50, deliveryCharge: 30 },
    [
      'Subtotal                1,000.00',
      'GST                        50.00',
      'Delivery                   30.00',
      '='.repeat(32),
    ],
  ],
  [
    'a delivery that is taxed, and a rounded total',
    { totalAmount: 1082, subtotal: 1030, taxAmount: 51.5, deliveryCharge: 30 },
    [
      'Items total             1,000.00',
      'Delivery                   30.00',
      'Taxable value           1,030.00',
      'GST                        51.50',
      '='.repeat(32),
    ],
  ],
  [
    'a delivery, a discount and no tax',
    { totalAmount: 930, subtotal: 900, taxAmount: 0, discountAmount: 100, deliveryCharge: 30 },
    [
      'Items total             1,000.00',
      'Discount                 -100.00',
      'Delivery                   30.00',
      '='.repeat(32),
    ],
  ],
])('the steps to the total with %s', async (_, amounts, steps) => {
  const rows = rowsOf(await printedBill({ ...BILL, ...amounts }));
  // The first 15 rows run from the shop name to the rule under the items and take up the same room
  // in every case, as only amounts differ. Without tax, discount or delivery the total follows
  // that rule directly, so the slice is empty.
  expect(
    rows.slice(
      15,
      rows.findIndex((row) => row.startsWith('TOTAL')),
    ),
  ).toEqual(steps);
});

test.each([
  ['Counter', 'counter', 1],
  ['T5', 'pre-order', 1],
  ['', 'takeaway', 1],
])('a bill for "%s" names the place once, and what else %s means', async (tableName, orderType, times) => {
  const text = textOf(await printedBill({ ...BILL, tableName, orderType }));
  // The search ignores case and covers the whole receipt, so a table named "Counter" and the order
  // type "counter" count as the same word. No match at all gives null, which fails as well.
  expect(text.match(new RegExp(orderType, 'gi'))).toHaveLength(times);
});

test('a kitchen ticket tells table, notes and dishes before anything else', async () => {
  const paper = await printedKot({
    paperWidth: 32,
    orderNumber: '142',
    tokenNumber: '142',
    tableName: 'Terrace 2',
    extensionNo: 2,
    orderedAt: Date.parse('2025-06-22T23:50+05:30'),
    dueAt: 'Fri, 25 Jul, 7:30\u202fpm',
    destination: [{ title: 'Deliver to', text: '4 Lake Road, near the temple' }],
    notice: 'REPLACES THE EARLIER TICKET. MAY BE PRINTED TWICE - COOK ONCE',
    items: [{ name: 'Hyderabadi Dum Biryani (Family Pack)', quantity: 12, price: 0, notes: 'less spicy' }],
  });
  // The order is from another day than `PRINTED_AT`, so its time carries a date. The notice breaks
  // at its full stop and not where the row is full: "MAY" would still have fitted behind the first
  // sentence, at exactly 32 characters. A long destination continues under its text, not under its
  // title.
  expect(rowsOf(paper)).toEqual([
    '         KOT - ADD-ON 2',
    '--------------------------------',
    'Terrace 2              Token 142',
    'Order 142         22/6, 11:50 pm',
    'Fri, 25 Jul, 7:30 pm',
    'Deliver to 4 Lake Road, near the',
    '           temple',
    '--------------------------------',
    'REPLACES THE EARLIER TICKET',
    'MAY BE PRINTED TWICE - COOK ONCE',
    '--------------------------------',
    '12 x Hyderabadi Dum Biryani',
    '     (Family Pack)',
    '   * less spicy',
    '--------------------------------',
  ]);
});

test('letters that no font has are told of, and never hide how many of a dish are wanted', async () => {
  const rows = rowsOf(
    await printedKot({
      paperWidth: 42,
      customerNotes: 'Allergy: مونگ پھلی',
      items: [
        { name: 'چائے', otherName: 'Chai', quantity: 2, price: 0, notes: '不要花生' },
        { name: 'Lassi', otherName: 'लस्सी', quantity: 1, price: 0 },
      ],
    }),
  );
  // The slice skips the heading, the time and their rules. "Chai" stands in because the dish's own
  // name has no printable letter. "Lassi" prints as it is, so its other name is neither used nor a
  // reason for a warning.
  expect(rows.slice(4)).toEqual([
    'NOTE',
    '* Allergy:',
    'NOT ALL PRINTED - ASK THE TILL',
    '------------------------------------------',
    ' 2 x Chai',
    'NOT ALL PRINTED - ASK THE TILL',
    ' 1 x Lassi',
    '------------------------------------------',
  ]);
});

test('a picture that forbids is a word, and one that may stand for an ingredient is told of', async () => {
  const note = '❌ onion\nno 🥜\n2 ✖️ sugar, milk ✖️2\nThank you 🙏🏽😘';
  const rows = rowsOf(
    await printedKot({
      paperWidth: 32,
      customerNotes: note,
      items: [
        { name: '🍕', otherName: 'Pizza', quantity: 2, price: 0, notes: '🥛' },
        { name: '🔥 Wings®, 1½ kg', quantity: 1, price: 0, notes: '🚫 sugar ❤️😘' },
      ],
    }),
  );
  // A cross before a word becomes "NO", and a multiplication sign becomes "x" on either side of
  // its number. The peanuts leave a bare "no", which would mislead without the warning; one
  // warning closes the whole note. Hearts and flames vanish without one, as the second dish shows.
  expect(rows.slice(4)).toEqual([
    'NOTE',
    '* NO onion',
    '* no',
    '* 2 x sugar, milk x2',
    '* Thank you',
    'NOT ALL PRINTED - ASK THE TILL',
    '--------------------------------',
    ' 2 x Pizza',
    'NOT ALL PRINTED - ASK THE TILL',
    ' 1 x Wings, 1 1/2 kg',
    '   * NO sugar',
    '--------------------------------',
  ]);
});

test('nothing that a guest writes looks like an ordered dish, and a note has an end', async () => {
  // After "Customer " 23 columns are left, and 18 letters plus " 2 x" take 22 of them, so "Butter
  // Chicken" wraps. Its row has to start under the name, and the name ends after 40 characters.
  const [paperWidth, name] = [32, `${'i'.repeat(18)} 2 x Butter Chicken and more`];
  const dish = { name: 'Tea', quantity: 1, price: 0, notes: 'hot\n 2 x Butter Chicken' };
  const customerNotes = `Peanut allergy, and please think of it\n${'-'.repeat(32)}\n 2 x Butter Chicken`;
  const rows = rowsOf(await printedKot({ paperWidth, customerName: name, customerNotes, items: [dish] }));
  // Each line of a note gets its own "*" and a wrapped one goes on behind "|", so no row of a
  // guest's text starts with a quantity. The typed line of dashes is dropped, since it would look
  // like the end of the note.
  expect(rows.slice(2)).toEqual([
    '8:42 pm',
    'Customer iiiiiiiiiiiiiiiiii 2 x',
    '         Butter Chicken an',
    '--------------------------------',
    'NOTE',
    '* Peanut allergy, and please',
    '| think of it',
    '* 2 x Butter Chicken',
    '--------------------------------',
    ' 1 x Tea',
    '   * hot',
    '   * 2 x Butter Chicken',
    '--------------------------------',
  ]);
  // One text has thousands of short lines and the other a single endless one, so a limit on line
  // breaks alone or on length alone wouldn't do. Both the ticket's note and the dish's note are
  // cut, hence two marks.
  for (const long of ['1\n'.repeat(5_000), 'x '.repeat(5_000)]) {
    const paper = rowsOf(
      await printedKot({ paperWidth, customerNotes: long, items: [{ ...dish, notes: long }] }),
    );
    expect(paper.length).toBeLessThan(100);
    expect(paper.filter((row) => row.includes('* ... more on the screen'))).toHaveLength(2);
  }
});

test('the rest of a note is marked as such, and "no" stays with what it forbids', async () => {
  const notesOf = async (notes: string, paperWidth: number) => {
    const items = [{ name: 'Tea', quantity: 1, price: 0, notes }];
    // Without a note for the whole ticket the dish is in row 4, so its notes start at row 5; the
    // last row is the closing rule.
    return rowsOf(await printedKot({ paperWidth, items })).slice(5, -1);
  };
  // "no" would still fit at the end of the first row, at 30 of 32 characters, but a cook could
  // then miss what it forbids. It moves down together with "garlic".
  expect(await notesOf('Extra gravy, no onion, no garlic', 32)).toEqual([
    '   * Extra gravy, no onion,',
    '   | no garlic',
  ]);
  expect(await notesOf('Extra gravy, a lot, no garlic', 32)).toEqual([
    '   * Extra gravy, a lot,',
    '   | no garlic',
  ]);
  // A cross behind a word belongs to the word before it. "corn" alone would fit, but "corn NO,"
  // would end at column 33, so both move down. The tick is dropped.
  expect(await notesOf('Extra cheese, sweet corn❌ olives✅', 32)).toEqual([
    '   * Extra cheese, sweet',
    '   | corn NO, olives',
  ]);
  // With 27 columns for the text, these 43 characters can't stay together on one row. The word is
  // then split without losing a letter, and its start stays beside "no".
  const word = `no ${'x'.repeat(40)}`;
  expect((await notesOf(word, 32)).map((row) => row.slice(5)).join('')).toBe(word);
});

test('a ticket names its order by the number, not by an id that its token stands for', async () => {
  const items = [{ name: 'Tea', quantity: 1, price: 0 }];
  const rowOf = async (orderNumber: string) =>
    rowsOf(await printedKot({ paperWidth: 32, orderNumber, customerName: 'Asha', items }))[2];
  expect(await rowOf('INV-142')).toBe('Order INV-142            8:42 pm');
  // Neither kind of id is of use to a cook, so the row keeps only the time.
  for (const id of ['64b000000000000000abcdef', 'local:9f0c7f3e-8d1e-4a64-9d0b-2f6a1c55d0a1']) {
    expect(await rowOf(id)).toBe('8:42 pm');
  }
});

test('no text can command the printer', async () => {
  // Covers codes 0 to 159: both ranges of control characters and all of ASCII between them.
  const everyControl = Array.from({ length: 0xa0 }, (_, code) => String.fromCharCode(code)).join('');
  // `\x` takes exactly two digits, so `\x1bd\xff` is ESC, "d" and a count of 255, which feeds
  // paper. Before it come a reset, a cut, a mark that reverses the writing direction, a space
  // without width and half of a surrogate pair.
  const hostile = `\x1b@\x1dV\x00${everyControl}\u202e\u200b\ud83d🍕\x1bd\xff`;
  const bill = Object.fromEntries(
    ['shopName', 'billNumber', 'customerName', 'customerPhone', 'thankYouMessage', 'address_line'].map(
      (name) => [name, hostile],
    ),
  );
  const items = [{ name: hostile, notes: hostile, quantity: 1, price: 10 }];
  // `printed` finds one cut and no byte that isn't explained.
  const text = textOf(await printedBill({ ...bill, items, totalAmount: 10 }));
  expect(text).toContain('TOTAL');
  expect(text).not.toContain('picture');
  // Needs no expectation of its own, because `printed` already checks the cut and the bytes.
  await printedKot({ customerNotes: hostile, tableName: hostile, items });
});

test.each([32, 42])('nothing is cut off on %i columns, whatever comes', async (paperWidth) => {
  const name = 'x'.repeat(300);
  const items = [
    { name, quantity: 99_999.999, price: 999 },
    { name: '🍕', quantity: 1, price: Number.NaN },
    { name: 'Crème brûlée – “Café”', quantity: 0.5, price: 1e20 },
  ];
  // No other text on this bill has a small "x", so counting 300 of them proves that the long name
  // was wrapped and not shortened. The total is grouped the Indian way, in pairs above the
  // thousands.
  const rows = rowsOf(await printedBill({ ...BILL, paperWidth, items, totalAmount: 99_999_999.99 }));
  expect(Math.max(...rows.map((row) => row.length))).toBe(paperWidth);
  expect(rows.join('').match(/x/g)).toHaveLength(300);
  expect(rows.find((row) => row.startsWith('Item '))).toBeDefined();
  expect(rows.join('\n')).toContain('Rs.9,99,99,999.99');
  // Rows are joined with single spaces, as the name may be spread over several. Accented letters
  // come out as their base letters.
  expect(rows.join(' ').replace(/\s+/g, ' ')).toContain('Creme');
});

test('scripts of India and the review code are printed as pictures', async () => {
  const reviewQrUrl = 'https://review.tavolex.example/r/कॉफी?t=Zk3jd8fJd82';
  const items = ['फ़िल्टर कॉफ़ी', 'மசால் தோசை', 'Paneer Tikka'].map((name) => ({ name, quantity: 1, price: 40 }));
  for (const paperWidth of [32, 42]) {
    const paper = await printedBill({ paperWidth, items, reviewQrUrl, reviewQrModuleSize: 3 });
    expect(codesOf(paper)).toEqual([reviewQrUrl]);
    const pictures = paper.rows.flatMap((row) => (row.kind === 'picture' ? [row.bitmap] : []));
    expect(pictures.map(({ width }) => width).slice(0, 2)).toEqual([paperWidth * 12, paperWidth * 12]);
    // Neither name reaches into the columns of figures, nor are those missing.
    for (const { width, height, dots } of pictures.slice(0, 2)) {
      // For each column of dots, whether it has ink at any height; `dots` is stored row by row.
      const ink = Array.from({ length: width }, (_, x) =>
        Array.from({ length: height }, (_row, y) => dots[y * width + x]).includes(1),
      );
      // Quantity and amount take the last 11 characters, so on 32 columns they start at dot 21 x
      // 12 = 252. The 24 dots before them, two characters wide, must stay blank.
      const figures = (paperWidth - 11) * 12;
      expect(ink.slice(figures - 24, figures)).not.toContain(true);
      expect(ink.slice(figures)).toContain(true);
    }
  }
});
