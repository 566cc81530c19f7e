/*
 * Tests shared controls and the administrators' gate through what the user or a screen reader
 * gets: roles, names, states, visible words and the effect of a press. One mock, `press`, serves
 * as the handler of the controls and also records whether a guarded screen was rendered. Since the
 * tests share it, its calls are cleared before each one.
 */
import { fireEvent, screen } from '@testing-library/react-native';
import type { ReactElement } from 'react';
import { Text } from 'react-native';
import { sandbox } from '@/platform/sandbox';
import { renderInApp } from '@/testing/renderInApp';
import { AccessGate } from './AccessGate';
import { Badge } from './Badge';
import { Button } from './Button';
import { ChipRow } from './ChipRow';
import { FilterChip } from './FilterChip';
import { OptionRow } from './OptionRow';
import { Stepper } from './Stepper';
import { SwitchRow } from './SwitchRow';
import { TextField } from './TextField';

const press = jest.fn();
// Counts such as "called once" or "not called" hold only if earlier calls are gone. `mockClear`
// forgets the calls but keeps an implementation, so a test that sets one has to remove it itself.
beforeEach(() => press.mockClear());

describe('a screen reader learns role, name and state', () => {
  test.each<[string, ReactElement, string, object]>([
    ['button', <Button key="1" label="Save" onPress={press} />, 'Save', { disabled: false, busy: false }],
    [
      'button',
      <Button key="2" label="Save" loading onPress={press} />,
      'Save',
      { disabled: true, busy: true },
    ],
    [
      'button',
      <Button key="8" label="Remove" aria-valuetext="Tara" onPress={press} />,
      'Remove',
      { value: { text: 'Tara' } },
    ],
    ['button', <FilterChip key="3" label="Veg" active onPress={press} />, 'Veg', { selected: true }],
    ['switch', <SwitchRow key="4" label="GST" value onValueChange={press} />, 'GST', { checked: true }],
    ['radio', <OptionRow key="5" label="UPI" selected={false} onPress={press} />, 'UPI', { checked: false }],
    ['button', <OptionRow key="6" label="More" expanded onPress={press} />, 'More', { expanded: true }],
    ['button', <Stepper key="7" value={1} onIncrease={press} />, 'Decrease quantity', { disabled: true }],
  ])('%s %#', async (role, control, name, state) => {
    // The test's title holds only the role and the row's index, counted from 0: "button 1" is the
    // loading Save button.
    await renderInApp(control);
    // `getByRole` throws unless exactly one element matches role, name and state together, so a
    // wrong state already fails here.
    expect(screen.getByRole(role as 'button', { name, ...state })).toBeTruthy();
  });

  test('text field', async () => {
    await renderInApp(<TextField label="Price" hint="In rupees" error="Enter a valid price." />);
    // With both a hint and an error given, the error takes the hint's place, for the screen reader
    // as well as on the screen.
    expect(screen.getByLabelText('Price').props.accessibilityHint).toBe('Enter a valid price.');
    expect(screen.queryByText('In rupees')).toBeNull();
  });
});

test('a button that is loading or disabled takes no presses', async () => {
  await renderInApp(
    <>
      <Button label="Loading" loading onPress={press} />
      <Button label="Disabled" disabled onPress={press} />
      <Button label="Ready" onPress={press} />
    </>,
  );
  // One count covers the three presses: if the loading or the disabled button let its press
  // through, the total would exceed 1.
  for (const name of ['Loading', 'Disabled', 'Ready']) fireEvent.press(screen.getByRole('button', { name }));
  expect(press).toHaveBeenCalledTimes(1);
});

test('an unknown look is that of a destructive button, an unknown size the middle one', async () => {
  // The double cast gets values past the compiler that the types forbid. At run time they are
  // still "warning" and "xl".
  const odd = { variant: 'warning', size: 'xl' } as unknown as { variant: 'destructive'; size: 'md' };
  await renderInApp(
    <>
      <Button label="odd" {...odd} />
      <Button label="known" variant="destructive" size="md" />
    </>,
  );
  const [oddButton, known] = screen.getAllByRole('button');
  // The buttons come in the order of rendering, the odd one first. Comparing their styles with
  // each other keeps the test free of actual colours and sizes.
  expect(oddButton?.props.style).toEqual(known?.props.style);
});

test('a chip answers to the finger before it does its work, also when it is the chosen one', async () => {
  const order: string[] = [];
  // On each call, the names of the platform calls recorded so far are copied into `order`,
  // followed by the chosen value. What stands before the value therefore happened before the
  // handler ran.
  press.mockImplementation((value) => order.push(...sandbox.calls.map(({ name }) => name), value));
  const options = [
    { value: 'veg', label: 'Veg' },
    { value: 'nonVeg', label: 'Non-veg' },
  ];
  await renderInApp(<ChipRow options={options} value="veg" onChange={press} />);
  // Calls recorded during rendering would otherwise end up in `order` too and break the exact
  // comparison.
  sandbox.reset();
  // "veg" is already the chosen value, and the handler must be called all the same.
  fireEvent.press(screen.getByRole('button', { name: 'Veg', selected: true }));
  expect(order).toEqual(['haptics.impact', 'veg']);
  // Removes the implementation as well, which the `mockClear` before each test would leave in
  // place for the tests that follow.
  press.mockReset();
});

test('a badge shows its words in capitals, and nothing without words', async () => {
  await renderInApp(
    <>
      <Badge label=" paid " />
      <Badge label="  " />
    </>,
  );
  // The pattern matches text with at least one character. A single result shows that " paid " was
  // trimmed and that the blank badge left no text behind.
  expect(screen.getAllByText(/./).map((text) => text.props.children)).toEqual(['PAID']);
});

/**
 * Calls the mock while rendering, so that a test can tell a screen that was never started from one
 * that is merely hidden.
 */
function Customers() {
  press();
  return <Text>Customers</Text>;
}

describe('a screen for administrators', () => {
  const navigation = { navigate: jest.fn() };
  const open = (allowed: boolean, title: string) =>
    renderInApp(
      <AccessGate allowed={allowed} title={title} navigation={navigation}>
        <Customers />
      </AccessGate>,
    );

  test('is never started for others, who are told why and led back', async () => {
    await open(false, 'CRM');
    expect(press).not.toHaveBeenCalled();
    // A short title is built into a sentence; the next test passes a whole sentence, which has to
    // appear unchanged.
    expect(screen.getByRole('header', { name: 'CRM is for owners and admins' })).toBeTruthy();
    fireEvent.press(screen.getByRole('button', { name: 'Back to Billing' }));
    expect(navigation.navigate).toHaveBeenCalledWith('Main', undefined, { pop: true });
  });

  test('may bring its own sentence', async () => {
    await open(false, 'Purchase orders require admin access.');
    expect(screen.getByRole('header', { name: 'Purchase orders require admin access.' })).toBeTruthy();
  });

  test('opens for administrators', async () => {
    await open(true, 'CRM');
    expect(screen.getByText('Customers')).toBeTruthy();
  });
});
