/** People of the sample by their numbers, for the orders and for the records about them. */

const regulars = [
  'Asha Kelkar',
  'Rohit Bhide',
  'Deshmukh',
  'Saffron Loom Pvt Ltd',
  'Neha Quadros',
  'Vikram Oak',
  'Pallavi Joglekar',
  'Samar Gill',
  'Uma Chitre',
  'Raghavendra Venkatanarasimha Subramaniam-Deshpande',
  // This guest never told his name.
  '',
];

const firstNames = [
  ['Aditi', 'अदिति'],
  ['Arjun', 'अर्जुन'],
  ['Bhavna', 'भावना'],
  ['Chetan', 'चेतन'],
  ['Divya', 'दिव्या'],
  ['Eshan', 'ईशान'],
  ['Farah', 'फ़राह'],
  ['Gautam', 'गौतम'],
  ['Hema', 'हेमा'],
  ['Irfan', 'इरफ़ान'],
  ['Jyoti', 'ज्योति'],
  ['Kunal', 'कुणाल'],
  ['Lata', 'लता'],
  ['Manoj', 'मनोज'],
  ['Nikita', 'निकिता'],
  ['Omkar', 'ओंकार'],
  ['Prachi', 'प्राची'],
  ['Rahul', 'राहुल'],
  ['Sneha', 'स्नेहा'],
  ['Tushar', 'तुषार'],
  ['Urmila', 'उर्मिला'],
  ['Varun', 'वरुण'],
  ['Yamini', 'यामिनी'],
  ['Zubin', 'ज़ुबिन'],
] as const;

const lastNames = [
  ['Apte', 'आपटे'],
  ['Bhosale', 'भोसले'],
  ['Chavan', 'चव्हाण'],
  ['Dixit', 'दीक्षित'],
  ['Gokhale', 'गोखले'],
  ['Kamat', 'कामत'],
  ['Mhatre', 'म्हात्रे'],
  ['Pinto', 'पिंटो'],
  ['Sawant', 'सावंत'],
  ['Thakur', 'ठाकुर'],
] as const;

/** Cashiers in a hurry type the same number for every guest. */
export const anybody = 100_000;

export function samplePerson(number: number): { name: string; phone: string } {
  if (number === anybody) return { name: 'Walk-in guest', phone: '9999999999' };
  const known = regulars[number - 1];
  if (known !== undefined)
    return { name: known, phone: String((number < 10 ? 9000000300 : 9000001000) + number) };
  const language = number % 5 === 0 ? 1 : 0;
  const first = firstNames[number % firstNames.length]!;
  const last = lastNames[Math.floor(number / firstNames.length) % lastNames.length]!;
  return { name: `${first[language]} ${last[language]}`, phone: String(9000001000 + number) };
}

/** What an order tells of its guest. */
export function guestOf(number: number) {
  const { name, phone } = samplePerson(number);
  return { customerName: name, customerPhone: phone };
}
