import type { KitchenStation } from '../accounts/types';
import { mainRestaurantId, otherRestaurantId, partId, seedId } from '../core/seeding';
import { isoTime } from '../core/time';
import type { World } from '../core/world';
import { blankDish } from './blankDish';
import { letterTile } from './tile';
import type { Dish, DishOption } from './types';

const categories: [name: string, station: KitchenStation][] = [
  ['Starters', 'kitchen'],
  ['Main Course', 'kitchen'],
  ['Breads', 'kitchen'],
  ['Rice & Biryani', 'kitchen'],
  ['South Indian', 'kitchen'],
  ['Beverages', 'bar'],
  // Differs only by its last letter: clients show the two as one.
  ['Beverage', 'bar'],
  ['Desserts', 'dessert'],
];

interface Extras {
  pictured?: boolean;
  popular?: boolean;
  isBestseller?: boolean;
  isAvailable?: boolean;
  sortOrder?: number;
  description?: string;
  variants?: [name: string, price: number][];
  addons?: [name: string, price: number][];
}

const [veg, meat, unset] = [true, false, null];

/** In the order of their numbers. */
const dishes: [
  name: string,
  nameHi: string,
  category: number,
  price: number,
  isVeg: boolean | null,
  extras?: Extras,
][] = [
  [
    'Paneer Tikka',
    'पनीर टिक्का',
    1,
    240,
    veg,
    {
      pictured: true,
      popular: true,
      variants: [
        ['Half', 140],
        ['Full', 240],
      ],
    },
  ],
  ['Chicken Seekh Kebab', 'चिकन सीख कबाब', 1, 290, meat, { pictured: true }],
  ['Hara Bhara Kebab', 'हरा भरा कबाब', 1, 190, veg],
  ['Tandoori Prawns', 'तंदूरी झींगा', 1, 420, meat, { isAvailable: false }],
  ['Dal Tadka', 'दाल तड़का', 2, 180, veg],
  ['Dal Makhani', 'दाल मखनी', 2, 220, veg, { pictured: true, isBestseller: true }],
  [
    'Paneer Butter Masala',
    'पनीर बटर मसाला',
    2,
    260,
    veg,
    {
      pictured: true,
      addons: [
        ['Extra butter', 20],
        ['Extra paneer', 60],
      ],
    },
  ],
  [
    'Butter Chicken',
    'बटर चिकन',
    2,
    320,
    meat,
    {
      pictured: true,
      variants: [
        ['Half', 190],
        ['Full', 320],
      ],
    },
  ],
  ['Mutton Rogan Josh', 'मटन रोगन जोश', 2, 380, meat],
  ['Egg Curry', 'अंडा करी', 2, 170, meat],
  ['Veg Kolhapuri', 'वेज कोल्हापुरी', 2, 230, veg],
  ['Tandoori Roti', 'तंदूरी रोटी', 3, 25, veg],
  ['Butter Naan', 'बटर नान', 3, 45, veg],
  ['Garlic Naan', 'लहसुन नान', 3, 55, veg],
  ['Jeera Rice', 'जीरा राइस', 4, 130, veg],
  ['Veg Biryani', 'वेज बिरयानी', 4, 210, veg],
  [
    'Chicken Biryani',
    'चिकन बिरयानी',
    4,
    280,
    meat,
    {
      pictured: true,
      popular: true,
      variants: [
        ['Half', 160],
        ['Full', 280],
      ],
    },
  ],
  ['Masala Dosa', 'मसाला डोसा', 5, 120, veg, { pictured: true, popular: true }],
  ['Idli Sambar', 'इडली सांभर', 5, 80, veg],
  ['Medu Vada', 'मेदु वड़ा', 5, 90, veg],
  ['Masala Chai', 'मसाला चाय', 6, 30, veg, { popular: true }],
  ['Filter Coffee', 'फ़िल्टर कॉफ़ी', 6, 35.5, veg],
  ['Sweet Lassi', 'मीठी लस्सी', 6, 70, veg],
  ['Fresh Lime Soda', 'नींबू सोडा', 6, 60, veg],
  ['Mango Shake', 'मैंगो शेक', 6, 110, veg],
  ['Cola Can', '', 7, 40, unset],
  ['Gulab Jamun', 'गुलाब जामुन', 8, 60, veg, { description: 'Two pieces, warm' }],
  ['Rasmalai', 'रसमलाई', 8, 90, veg],
  ['Malai Kulfi', 'मलाई कुल्फ़ी', 8, 75, veg, { sortOrder: -1 }],
  ['Water Bottle', 'पानी की बोतल', 7, 20, unset],
  [
    'Festival Thali',
    'त्योहार थाली',
    0,
    350,
    veg,
    {
      sortOrder: undefined,
      description:
        'A full festive plate: two curries, dal, jeera rice, three puris, raita, papad, pickle and the sweet of the day. Served from noon on, as long as it lasts.',
    },
  ],
];

/** Drawn once in a process. */
const tiles = new Map<number, Buffer>();

function picture(world: World, name: string, number: number): Pick<Dish, 'image' | 'imageUpdatedAt'> {
  const bytes = tiles.get(number) ?? letterTile(name, number);
  tiles.set(number, bytes);
  const image = `/uploads/menu/${number}.png`;
  world.files.set(image, { bytes, mime: 'image/png' });
  return { image, imageUpdatedAt: isoTime(world.now()) };
}

const options = (dish: number, start: number, list: [string, number][] = []): DishOption[] =>
  list.map(([name, price], index) => ({ _id: partId('dishes', dish, start + index), name, price }));

export function seedMenu(world: World): void {
  const restaurantId = mainRestaurantId;
  categories.forEach(([name, kitchenStation], index) => {
    world.categories.insert({ _id: seedId('categories', index + 1), restaurantId, name, kitchenStation });
  });

  dishes.forEach(([name, nameHi, categoryNumber, price, isVeg, extras = {}], index) => {
    const number = index + 1;
    const [category, kitchenStation] = categories[categoryNumber - 1] ?? ['', 'kitchen' as const];
    const { pictured, variants, addons, ...members } = extras;
    world.dishes.insert({
      ...blankDish,
      _id: seedId('dishes', number),
      restaurantId,
      name,
      nameHi,
      price,
      isVeg,
      category,
      kitchenStation,
      prepTime: kitchenStation === 'bar' ? 5 : 15,
      sortOrder: number * 10,
      variants: options(number, 1, variants),
      addons: options(number, 11, addons),
      ...members,
      ...(pictured && picture(world, name, number)),
    });
  });

  const others: [string, number][] = [
    ['Lime Mint', 60],
    ['Veg Puff', 35],
    ['Fish Cutlet', 90],
  ];
  others.forEach(([name, price], index) => {
    const _id = seedId('dishes', 101 + index);
    world.dishes.insert({ ...blankDish, _id, restaurantId: otherRestaurantId, name, price });
  });
}

/** Dishes without any particular use, for menus of more than one page. */
export function seedExtraDishes(world: World, count: number): void {
  for (let number = 1; number <= count; number += 1) {
    const [category, kitchenStation] = categories[number % categories.length]!;
    world.dishes.insert({
      ...blankDish,
      _id: seedId('dishes', 1000 + number),
      restaurantId: mainRestaurantId,
      name: `Special ${String(number).padStart(3, '0')}`,
      price: 50 + (number % 40) * 5,
      category,
      kitchenStation,
    });
  }
}
