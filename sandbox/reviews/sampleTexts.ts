/*
 * Holds the ratings, texts and tags from which `seedReviews` fills the older weeks, reviews 7 to
 * 60. It goes through the list in order and starts again at the end: with 18 samples, the 54
 * reviews use each one three times, so number 7 and number 25 have the same text. Adding, removing
 * or moving a sample therefore changes which review gets which text. The mix gives screens hard
 * cases to show: empty texts, very long ones, Hindi and English, and an emoji.
 */
import type { Review } from './types';

/**
 * Tags may be left out, and the seed then puts in an empty list. An empty text stands for a guest
 * who gave stars only.
 */
type Sample = [rating: number, reviewText: string, tags?: Review['tags']];

/** What guests have written over the weeks; many only tap on the stars. */
export const olderReviews: Sample[] = [
  [5, 'Butter chicken like at home, only better.'],
  [4, ''],
  [5, 'दाल मखनी लाजवाब! अगली बार पूरे परिवार के साथ आएँगे।', ['Great food']],
  [
    2,
    'We had booked the corner table for eight people, for my father’s seventieth birthday. When we came at half past eight, it was taken, and nobody knew of a booking. The waiter was kind and put three small tables together next to the kitchen door, but my parents sat in the draught all evening and could hardly hear us. The food took fifty minutes. It was good when it came, the mutton biryani above all, and the cake that we had brought was served nicely with a candle. In the end the bill showed two starters that we never had; it was put right at once, with an excuse. I write this because we have been your guests for eleven years and would like to come back: please write down bookings in one place.',
    ['Slow service', 'Wrong bill'],
  ],
  [5, 'Quick, clean, friendly.', ['Friendly staff', 'Clean']],
  [3, 'Tasty, but far too much oil in the kolhapuri.'],
  [5, ''],
  [4, 'Good thali for the price. More pickle, please!', ['Good value']],
  [1, 'Found a hair in the rice.', ['Hygiene']],
  [
    5,
    'हम पुणे में नए हैं और पड़ोसियों ने यहाँ आने को कहा। पनीर टिक्का मुँह में घुल जाता है, नान गरम और नरम थे, और बच्चों के लिए बिना मिर्च की दाल अलग से बना दी गई। मेरी माँ को घुटनों की तकलीफ़ है; स्टाफ़ ने बिना कहे ऊँची कुर्सी लगा दी और खाना जल्दी परोसा। बिल भी ठीक था और पार्किंग में जगह मिल गई। बस एक बात: शाम को संगीत थोड़ा तेज़ था, बातें करने के लिए ज़ोर से बोलना पड़ा। अगले महीने शादी की सालगिरह यहीं मनाएँगे।',
    ['Great food', 'Friendly staff'],
  ],
  [4, 'Parking is difficult after eight.'],
  [5, 'Best filter coffee north of the river ☕'],
  [2, 'चाय ठंडी थी।'],
  [5, ''],
  [4, 'Imran remembered that I don’t eat onions.', ['Friendly staff']],
  [3, ''],
  [5, 'Ordered by the code on the table. No waiting at all.', ['Fast service']],
  [4, 'The garden is lovely in the evening; bring something against mosquitoes.'],
];
