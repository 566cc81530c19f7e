import { newsIn } from './notes';

test.each([
  ['a note that grew by a quick text', 'No onion; Peanut allergy', ['No onion'], 'Peanut allergy'],
  ['lines that came in another way', ' Less spicy \r\nNo onion', ['No onion\nLess spicy'], ''],
  ['what belongs to the news', 'Guest 2: no milk; No nuts', ['No nuts'], 'Guest 2: no milk; No nuts'],
  [
    'words that stand below whom they are about',
    'Guest 2:\nNo nuts',
    ['Guest 1:\nNo nuts'],
    'Guest 2: No nuts',
  ],
  ['a word that begins like a known one', 'No nut', ['No nutmeg'], 'No nut'],
  ['what was told before or left out', 'No onion\nNo milk', ['No onion', 'No milk'], ''],
  ['a note of no text', 5, [null, undefined], '5'],
])('of %s only the news is told', (_name, note, known, news) => {
  expect(newsIn(note, ...known)).toBe(news);
});
