/** Ingredients that a word in a dish's name suggests. */
const ideas: [word: RegExp, ingredients: string][] = [
  [/paneer/i, 'Paneer kg, Curd kg, Onion kg'],
  [/chicken/i, 'Chicken kg, Onion kg, Curd kg'],
  [/mutton/i, 'Mutton kg, Onion kg, Tomato kg'],
  [/prawn|fish/i, 'Prawns kg, Lemon pieces'],
  [/egg/i, 'Eggs pieces, Onion kg, Tomato kg'],
  [/dal/i, 'Toor Dal kg, Butter kg, Tomato kg'],
  [/biryani|rice/i, 'Basmati Rice kg, Onion kg'],
  [/naan|roti|puff/i, 'Wheat Flour kg, Butter kg'],
  [/dosa|idli|vada/i, 'Urad Dal kg, Basmati Rice kg'],
  [/chai|tea/i, 'Tea Leaves grams, Milk liters, Sugar grams'],
  [/coffee/i, 'Coffee Powder grams, Milk liters, Sugar grams'],
  [/lassi|shake/i, 'Milk liters, Sugar grams'],
];

/**
 * Each row whose word occurs in the name contributes, so "Chicken Biryani" gives chicken, onion,
 * curd and then rice. The Set compares whole texts, so "Onion kg" from both rows stays once; a
 * name without a match gives an empty list.
 */
export function suggestIngredients(dishName: string): { name: string; unit: string }[] {
  const texts = ideas.flatMap(([word, ingredients]) => (word.test(dishName) ? ingredients.split(', ') : []));
  return [...new Set(texts)].map((text) => {
    // Splitting at the last space keeps longer names whole: "Toor Dal kg" becomes "Toor Dal" and
    // "kg".
    const end = text.lastIndexOf(' ');
    return { name: text.slice(0, end), unit: text.slice(end + 1) };
  });
}
