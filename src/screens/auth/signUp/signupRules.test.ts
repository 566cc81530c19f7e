/*
 * Checks the registration rules in both uses: one step at a time, and all steps together before
 * sending. The cases start from one complete registration and overwrite the fields that should
 * fail, so a mistake that is found stems from those fields.
 */
import { findMistake, findMistakes, type SignupFields } from './signupRules';

/**
 * Has to pass every rule, because the other cases build on it. The blanks around the email show
 * that it is trimmed before it is checked.
 */
const complete: SignupFields = {
  restaurantName: 'Spice Route',
  mobile: '9876543210',
  ownerName: 'Anita Rao',
  email: ' anita@spice.test ',
  password: 'Spicy2024',
};

/**
 * One blank and not an empty string, so the case also covers trimming.
 */
const nameless = { ownerName: ' ' };
const addressless = { email: '' };

test('a complete registration has no mistakes', () => {
  // Without "as const" the list would be number[], which findMistake doesn't accept as steps.
  expect(([1, 2, 3, 4] as const).map((step) => findMistake(step, complete))).toEqual([
    null,
    null,
    null,
    null,
  ]);
  expect(findMistakes(complete)).toBeNull();
});

// A row holds the step, the fields that differ and the expected mistake. Several rows sit just
// past a limit: "987654321" has 9 digits instead of 10, and "Spicy24" has 7 characters instead of
// 8.
test.each<[1 | 2 | 3 | 4, Partial<SignupFields>, Partial<SignupFields>]>([
  [1, { restaurantName: '  ' }, { restaurantName: 'What is your restaurant or brand name?' }],
  [2, { mobile: '987654321' }, { mobile: 'Enter a valid 10-digit mobile number.' }],
  [3, { ...nameless, ...addressless }, { ownerName: 'Please enter your full name.' }],
  [3, addressless, { email: 'Please enter your business email address.' }],
  [3, { email: 'anita@spice' }, { email: 'Please enter a valid email address.' }],
  [3, { email: 'anita rao@spice.test' }, { email: 'Please enter a valid email address.' }],
  [4, { password: '' }, { password: 'Please choose a password.' }],
  [4, { password: 'Spicy24' }, { password: 'Password must be at least 8 characters.' }],
  [4, { password: 'spicy2024' }, { password: 'Include at least one uppercase letter.' }],
  [4, { password: 'SPICY2024' }, { password: 'Include at least one lowercase letter.' }],
  [4, { password: 'SpicySpicy' }, { password: 'Include at least one number.' }],
  // Only A to Z count as capitals.
  [4, { password: 'ÉÉÉÉÉÉÉÉ' }, { password: 'Include at least one uppercase letter.' }],
])('step %d with %j tells its first mistake', (step, typed, mistake) => {
  expect(findMistake(step, { ...complete, ...typed })).toEqual(mistake);
});

test('before anything is sent, the first step with mistakes shows all of them', () => {
  // The empty password of step 4 is a mistake too, but it is missing from the result because the
  // search ends at step 3.
  const found = findMistakes({ ...complete, ...nameless, ...addressless, password: '' });
  expect(found).toEqual({
    step: 3,
    errors: {
      ownerName: 'Please enter your full name.',
      email: 'Please enter your business email address.',
    },
  });
});
