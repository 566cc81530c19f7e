/*
 * Lists the sample menu as rows of fixed positions, with whatever is rare gathered in a last,
 * optional object. Rows are counted from 1, and tests reach them by that number: 27 is Gulab Jamun
 * and 25 is Mango Shake. A row put in the middle would shift all later numbers, so a new one
 * belongs at the end, even when its category stands further up. The number of rows matters as
 * well, because the paging test expects 73 of them beside its 230 extra dishes. The kind and
 * colour in `photo` have the form that `drawPlate` takes.
 */
import type { PlateLook } from './plate';

/** What a sample dish has beyond the rest of its row. */
interface Extras {
  /** 'broken': its address leads nowhere. */
  photo?: PlateLook | 'broken';
  /**
   * Four rows have this mark: Paneer Tikka, Chicken Biryani, Masala Dosa and Masala Chai. None of
   * them is also a bestseller, so the sample keeps the two marks apart.
   */
  popular?: boolean;
  /**
   * Only Dal Makhani has it. Moving it to a popular dish would leave no row that shows this mark
   * alone.
   */
  isBestseller?: boolean;
  /**
   * The two rows that set it, Tandoori Prawns and Appam with Stew, both say false, so the sample
   * has dishes that are sold out from the start.
   */
  isAvailable?: boolean;
  /**
   * An explicit undefined isn't the same as leaving the member out: it survives a spread and
   * replaces a default. Festival Thali uses it to have no place of its own, and a test expects
   * that dish at the very end, so it shouldn't be tidied away. Malai Kulfi comes first with -1,
   * and the three soups share 100, which leaves their order among themselves to other rules.
   */
  sortOrder?: number;
  /**
   * Tests compare the text of Gulab Jamun word for word. The one of Festival Thali is long on
   * purpose of its row alone; the third, "For six", is the shortest.
   */
  description?: string;
  /**
   * Prices by the name of the size. In each row that has sizes, one of them costs exactly the
   * price of the row: Chicken Biryani costs 280 and so does its "Full", Chilli Paneer costs 230
   * and so does "Dry". Change both together. Names should not be bare whole numbers, since
   * JavaScript moves such keys to the front of an object and the order written here would be lost.
   */
  sizes?: Record<string, number>;
  /**
   * Prices by the name of the addition, kept apart from the price of the row: Paneer Butter Masala
   * stays at 260 and lists butter for 20 and paneer for 60. A name can occur just once within a
   * dish.
   */
  addons?: Record<string, number>;
}

/**
 * The positions carry the meaning, so a new member that few dishes need fits better into the
 * extras than into the middle of the row. Each SKU occurs once; extra dishes append their number
 * to it, as in "PT1". The Hindi name may be empty, as for Cola Can.
 */
type SampleDish = [
  name: string,
  nameHi: string,
  sku: string,
  /** The number of the category, 0 for none. */
  category: number,
  price: number,
  isVeg: boolean | null,
  extras?: Extras,
];

/**
 * Short names that keep the rows readable. `meat` simply means not vegetarian and also marks
 * prawns, fish and the egg curry. `unset` is null, neither yes nor no, and stands at Cola Can,
 * Water Bottle and Egg Fried Rice, so code that treats null like false would show these three
 * wrongly.
 */
const [veg, meat, unset] = [true, false, null];

/** In the order of their numbers, which orders and recipes of the sample name. */
// biome-ignore format: a table
export const sampleDishes: SampleDish[] = [
  ['Paneer Tikka', 'पनीर टिक्का', 'PT', 1, 240, veg, { photo: ['tikka', 0xc8641e], popular: true, sizes: { Half: 140, Full: 240 } }],
  ['Chicken Seekh Kebab', 'चिकन सीख कबाब', 'CSK', 1, 290, meat, { photo: ['tikka', 0x8a4a22] }],
  ['Hara Bhara Kebab', 'हरा भरा कबाब', 'HBK', 1, 190, veg, { photo: ['tikka', 0x5c7a33] }],
  ['Tandoori Prawns', 'तंदूरी झींगा', 'TPR', 1, 420, meat, { isAvailable: false }],
  ['Dal Tadka', 'दाल तड़का', 'DT', 2, 180, veg, { photo: ['curry', 0xdba02c] }],
  ['Dal Makhani', 'दाल मखनी', 'DM', 2, 220, veg, { photo: ['curry', 0x6e2f17], isBestseller: true }],
  ['Paneer Butter Masala', 'पनीर बटर मसाला', 'PBM', 2, 260, veg, { photo: ['curry', 0xd9621f], addons: { 'Extra butter': 20, 'Extra paneer': 60 } }],
  ['Butter Chicken', 'बटर चिकन', 'BC', 2, 320, meat, { photo: ['curry', 0xc9481b], sizes: { Half: 190, Full: 320 } }],
  ['Mutton Rogan Josh', 'मटन रोगन जोश', 'MRJ', 2, 380, meat],
  ['Egg Curry', 'अंडा करी', 'EC', 2, 170, meat],
  ['Veg Kolhapuri', 'वेज कोल्हापुरी', 'VK', 2, 230, veg, { photo: ['curry', 0xa83a17] }],
  ['Tandoori Roti', 'तंदूरी रोटी', 'TR', 3, 25, veg],
  ['Butter Naan', 'बटर नान', 'BN', 3, 45, veg, { photo: ['bread', 0xe3c188] }],
  ['Garlic Naan', 'लहसुन नान', 'GN', 3, 55, veg],
  ['Jeera Rice', 'जीरा राइस', 'JR', 4, 130, veg],
  ['Veg Biryani', 'वेज बिरयानी', 'VB', 4, 210, veg, { photo: ['rice', 0xd9a93c] }],
  ['Chicken Biryani', 'चिकन बिरयानी', 'CB', 4, 280, meat, { photo: ['rice', 0xc98a2b], popular: true, sizes: { Half: 160, Full: 280 } }],
  ['Masala Dosa', 'मसाला डोसा', 'MD', 5, 120, veg, { photo: ['bread', 0xc98336], popular: true }],
  ['Idli Sambar', 'इडली सांभर', 'IS', 5, 80, veg, { photo: ['sweets', 0xf2ead8] }],
  ['Medu Vada', 'मेदु वड़ा', 'MV', 5, 90, veg],
  ['Masala Chai', 'मसाला चाय', 'MC', 6, 30, veg, { photo: ['drink', 0xb77a48], popular: true }],
  ['Filter Coffee', 'फ़िल्टर कॉफ़ी', 'FC', 6, 35.5, veg],
  ['Sweet Lassi', 'मीठी लस्सी', 'SL', 6, 70, veg, { photo: ['drink', 0xf4ecd6] }],
  ['Fresh Lime Soda', 'नींबू सोडा', 'FLS', 6, 60, veg],
  ['Mango Shake', 'मैंगो शेक', 'MS', 6, 110, veg],
  ['Cola Can', '', 'CC', 7, 40, unset],
  ['Gulab Jamun', 'गुलाब जामुन', 'GJ', 8, 60, veg, { photo: ['sweets', 0x7a3413], description: 'Two pieces, warm' }],
  ['Rasmalai', 'रसमलाई', 'RM', 8, 90, veg],
  ['Malai Kulfi', 'मलाई कुल्फ़ी', 'MK', 8, 75, veg, { photo: ['sweets', 0xf0deb4], sortOrder: -1 }],
  ['Water Bottle', 'पानी की बोतल', 'WB', 7, 20, unset],
  ['Festival Thali', 'त्योहार थाली', 'FT', 0, 350, veg, { sortOrder: undefined, description: 'A full festive plate: two curries, dal, jeera rice, three puris, raita, papad, pickle and the sweet of the day. Served from noon on, as long as it lasts.' }],
  ['Crispy Corn', 'क्रिस्पी कॉर्न', 'CRC', 1, 180, veg],
  ['Chicken 65', 'चिकन 65', 'CSF', 1, 260, meat, { photo: ['tikka', 0xb3321a] }],
  ['Palak Paneer', 'पालक पनीर', 'PP', 2, 240, veg],
  ['Malai Kofta', 'मलाई कोफ़्ता', 'MKF', 2, 270, veg, { photo: ['curry', 0xe0a04a] }],
  ['Chole Bhature', 'छोले भटूरे', 'CHB', 2, 160, veg, { photo: ['bread', 0xd99a45] }],
  ['Kadai Paneer with Bell Peppers and Roasted Coriander', 'शिमला मिर्च और भुने धनिये वाला कढ़ाई पनीर', 'KP', 2, 290, veg, { photo: ['curry', 0xb5501c], sizes: { Half: 170, Full: 290 } }],
  ['Goan Fish Curry', 'गोवा की मछली करी', 'GFC', 2, 340, meat],
  ['Lachha Paratha', 'लच्छा पराठा', 'LP', 3, 50, veg],
  ['Amritsari Potato and Onion Kulcha with Chickpea Curry', 'छोले के साथ आलू और प्याज़ का अमृतसरी कुलचा', 'APK', 3, 140, veg, { photo: ['bread', 0xcf9a52] }],
  ['Hyderabadi Mutton Dum Biryani with Mirchi ka Salan', 'मिर्ची के सालन के साथ हैदराबादी मटन दम बिरयानी', 'HMB', 4, 390, meat, { photo: ['rice', 0xb86f22], sizes: { Half: 220, Full: 390, Family: 1150 } }],
  ['Curd Rice', 'दही चावल', 'CR', 4, 110, veg],
  ['Lemon Rice', 'नींबू चावल', 'LR', 4, 110, veg],
  ['Onion Rava Dosa', 'प्याज़ रवा डोसा', 'ORD', 5, 140, veg, { photo: ['bread', 0xb87a3a] }],
  ['Ghee Podi Idli', 'घी पोडी इडली', 'GPI', 5, 110, veg, { photo: ['sweets', 0xe0c27a] }],
  ['Vegetable Uttapam', 'वेज उत्तपम', 'VU', 5, 130, veg],
  ['Appam with Stew', 'अप्पम और स्टू', 'AS', 5, 170, veg, { isAvailable: false }],
  ['Carrot Halwa with Vanilla Ice Cream and Pistachios', 'वनीला आइसक्रीम और पिस्ते के साथ गाजर का हलवा', 'GH', 8, 160, veg, { photo: ['sweets', 0xd2601a] }],
  ['Jalebi with Rabdi', 'रबड़ी जलेबी', 'JWR', 8, 120, veg, { photo: ['sweets', 0xe88b12] }],
  ['Tomato Shorba', 'टमाटर शोरबा', 'TS', 9, 110, veg, { sortOrder: 100 }],
  ['Sweet Corn Soup', 'स्वीट कॉर्न सूप', 'SCS', 9, 120, veg, { sortOrder: 100 }],
  ['Pepper Rasam', 'काली मिर्च रसम', 'PR', 9, 90, veg, { sortOrder: 100 }],
  ['Tandoori Chicken', 'तंदूरी चिकन', 'TC', 10, 460, meat, { photo: ['tikka', 0xa8391a], sizes: { Half: 250, Full: 460 } }],
  ['Charcoal-Grilled Chicken Tikka with Mint and Curd Dip', 'पुदीने और दही की चटनी के साथ कोयले पर भुना चिकन टिक्का', 'CGT', 10, 320, meat, { photo: ['tikka', 0xd08a35] }],
  ['Malai Broccoli', 'मलाई ब्रोकली', 'MB', 10, 280, veg],
  ['Family Tandoori Platter', 'तंदूरी फ़ैमिली प्लैटर', 'FTP', 10, 1850, meat, { photo: ['tikka', 0x96431d], description: 'For six' }],
  ['Veg Hakka Noodles', 'वेज हक्का नूडल्स', 'VHN', 11, 190, veg, { photo: ['rice', 0xc9a25a], sizes: { Half: 110, Full: 190 } }],
  ['Chilli Paneer', 'चिली पनीर', 'CP', 11, 230, veg, { sizes: { Dry: 230, Gravy: 240 } }],
  ['Egg Fried Rice', 'एग फ़्राइड राइस', 'EFR', 11, 190, unset],
  ['Samosa', 'समोसा', 'SAM', 12, 40, veg, { photo: ['sweets', 0xc98a3a] }],
  ['Pani Puri', 'पानी पूरी', 'PNP', 12, 60, veg, { photo: 'broken' }],
  ['Pav Bhaji', 'पाव भाजी', 'PB', 12, 140, veg, { addons: { 'Extra pav': 20 } }],
  ['Mini Thali — Dal + Rice + Roti + Salad (Veg)', 'मिनी थाली — दाल + चावल + रोटी + सलाद (वेज)', 'MT', 13, 199, veg, { photo: ['thali', 0xd7a637] }],
  ['Biryani Feast — Biryani + Raita + Gulab Jamun (Chicken)', 'बिरयानी दावत — बिरयानी + रायता + गुलाब जामुन (चिकन)', 'BF', 13, 349, meat, { photo: ['thali', 0xb9631f] }],
  ['Tiffin Box — Idli + Vada + Dosa + Sambar + Chutney', 'टिफ़िन बॉक्स — इडली + वड़ा + डोसा + सांभर + चटनी', 'TB', 13, 180, veg],
  ['Office Lunch - Rajma / Rice / Papad', 'ऑफ़िस लंच - राजमा / चावल / पापड़', 'OL', 13, 160, veg],
  ['Rajasthani Thali with Dal Baati Churma and Gatte Sabzi', 'दाल बाटी चूरमा और गट्टे की सब्ज़ी वाली राजस्थानी थाली', 'RT', 14, 420, veg, { photo: ['thali', 0xa8521c] }],
  ['Banana Leaf Meals with Three Curries, Rasam and Payasam', 'केले के पत्ते पर तीन सब्ज़ियाँ, रसम, चावल और पायसम', 'BLM', 14, 380, veg, { photo: ['thali', 0xd39a2a] }],
  ['Orange Juice', 'संतरे का जूस', 'OJ', 15, 120, veg, { sizes: { Glass: 120, Jug: 420 } }],
  ['Watermelon Cooler', 'तरबूज़ कूलर', 'WC', 15, 130, veg, { photo: ['drink', 0xd93a40] }],
  ['Masala Chaas', 'मसाला छाछ', 'MCH', 15, 50, veg],
  ['Vanilla Ice Cream', 'वनीला आइसक्रीम', 'VIC', 16, 80, veg, { sizes: { 'One scoop': 80, 'Two scoops': 140 } }],
  ['Kesar Pista Ice Cream', 'केसर पिस्ता आइसक्रीम', 'KPI', 16, 110, veg, { photo: ['sweets', 0xe7c25e] }],
];
