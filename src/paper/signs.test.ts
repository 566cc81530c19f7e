/*
 * Checks through `plainNote` which words replace the signs in a guest's note. The result hangs on
 * the words that a sign belongs to and on the note as a whole, so the cases vary its place, blanks
 * and punctuation. Beside an allergy a sign has to vanish instead of becoming NO.
 */
import { plainNote } from './text';

const ALLERGIES = [
  ...[
    'Peanut allergy',
    'peanut alergy!!',
    'allergic to peanuts',
    'I have elergy of nuts',
    'lactose intolerant',
  ],
  ...['मूंगफली से एलर्जी', 'शेंगदाण्याची ॲलर्जी', 'চিনাবাদামে অ্যালার্জি', 'ਮੂੰਗਫਲੀ ਤੋਂ ਐਲਰਜੀ', 'મગફળીની એલર્જી', 'ଚିନାବାଦାମ ଆଲର୍ଜି'],
  ...['வேர்க்கடலை ஒவ்வாமை', 'வேர்க்கடலை அலர்ஜி', 'వేరుశెనగ అలెర్జీ', 'ಕಡಲೆಕಾಯಿ ಅಲರ್ಜಿ', 'നിലക്കടല അലർജി'],
];

test.each(ALLERGIES)('a sign that warns of an allergy never denies it: %s', (allergy) => {
  for (const note of [
    `🚫 ${allergy}`,
    `⛔️⛔️${allergy}`,
    `❌ ${allergy} ❌`,
    `${allergy} 🚫`,
    `🚫\n${allergy}`,
  ]) {
    // In the last form the sign is alone on its line: it is judged by the whole note, leaves
    // nothing, and the empty line is dropped.
    expect(plainNote(note)).toEqual([allergy]);
  }
  // The comma ends the sign's reach, so the allergy behind it doesn't take the NO from the onion.
  expect(plainNote(`❌ onion, ${allergy}`)).toEqual([`NO onion, ${allergy}`]);
});

// "Onion❌Garlic✅" begins with a word and ends without one, so its signs belong to the words before
// them: "Onion NO, Garlic".
test.each([
  ['❌ onion. Nut allergy', 'NO onion. Nut allergy'],
  ['❌ onion; nut allergy', 'NO onion; nut allergy'],
  ['Nut allergy ❌ onion', 'Nut allergy NO onion'],
  ['I am allergic to 🚫 peanuts', 'I am allergic to peanuts'],
  ['Peanut allergy! 🚫', 'Peanut allergy!'],
  ['🚫🥜🚫 allergy', 'allergy'],
  ['❌ লার্জ', 'NO লার্জ'],
  ['No onion ✅', 'No onion'],
  ['✅ less spicy', 'less spicy'],
  ['❌ onion ✅ garlic', 'NO onion YES garlic'],
  ['✔️ cheese ✖️ olives', 'YES cheese NO olives'],
  ['❌ onion ✅', 'NO onion'],
  ['❌ no onion, 🚫 without sugar, ❌ non veg', 'no onion, without sugar, NO non veg'],
  ['🙅🏽‍♀️ gluten, 2 ✖️ sugar', 'NO gluten, 2 x sugar'],
  // Signs behind their words.
  ['Onion❌Garlic✅', 'Onion NO, Garlic'],
  ['Onion ❌ Garlic ✅', 'Onion NO, Garlic'],
  ['onion ❌, nut allergy 🚫, garlic ok ✅', 'onion NO, nut allergy, garlic ok'],
  ['garlic ✅ onion ❌', 'garlic, onion NO'],
  ['Onion❌ Garlic❌ extra chilli', 'Onion NO, Garlic NO, extra chilli'],
])('a guest writes "%s", the cook reads "%s"', (note, printed) => {
  expect(plainNote(note)).toEqual([printed]);
});

// `plainNote` hands the whole note on with each line; without the second line the tick would just
// be dropped.
test('a tick allows what it stands before if another line of the note forbids something', () => {
  expect(plainNote('✅ garlic\n❌ onion')).toEqual(['YES garlic', 'NO onion']);
});
