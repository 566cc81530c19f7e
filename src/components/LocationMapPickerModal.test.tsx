import { act, fireEvent, screen } from '@testing-library/react-native';
import { sandbox } from '@/platform/sandbox';
import { TouchArea } from '@/platform/TouchArea';
import { renderInApp } from '@/testing/renderInApp';
import { touch } from '@/testing/touch';
import { Button } from './Button';
import { LocationMapPickerModal } from './LocationMapPickerModal';

const onConfirm = jest.fn();
const mumbai = { lat: 19.076, lng: 72.8777 };
const press = (name: string) => act(async () => fireEvent.press(screen.getByRole('button', { name })));
const picker = (open: boolean) => (
  <LocationMapPickerModal open={open} initial={mumbai} onClose={() => {}} onConfirm={onConfirm} />
);

beforeEach(async () => {
  sandbox.reset();
  onConfirm.mockClear();
});

test('without a point it stands on the default centre', async () => {
  await renderInApp(<LocationMapPickerModal open onClose={() => {}} onConfirm={onConfirm} />);
  expect(screen.getByText('28.613900, 77.209000')).toBeTruthy();
  await press('Done');
  expect(onConfirm).toHaveBeenCalledWith({ lat: 28.6139, lng: 77.209 });
});

test('a tap and a drag move the pick; opening it again starts anew', async () => {
  await renderInApp(picker(true));
  fireEvent(screen.getByTestId('map'), 'tap', { latitude: 12.5, longitude: 77 });
  expect(screen.getByText('12.500000, 77.000000')).toBeTruthy();
  fireEvent(screen.getByTestId('map'), 'drag', { latitude: 13, longitude: 78 });
  await press('Done');
  expect(onConfirm).toHaveBeenCalledWith({ lat: 13, lng: 78 });

  screen.rerender(picker(false));
  screen.rerender(picker(true));
  expect(screen.getByText('19.076000, 72.877700')).toBeTruthy();
});

test('a second tap on the button that opens it picks no other place', async () => {
  const form = (isPicking: boolean) => (
    <TouchArea>
      <Button label="Choose" />
      {picker(isPicking)}
    </TouchArea>
  );
  await renderInApp(form(false));
  touch(screen.getByText('Choose'));
  screen.rerender(form(true));
  touch(screen.getByText('Done'));
  expect(onConfirm).not.toHaveBeenCalled();
});

test.each([
  ['refused', () => sandbox.set('location.requestForeground', false), /^Allow location access/],
  ['unavailable', () => sandbox.fail('location.current', 'no fix'), /^Could not get your current location/],
])('a position that is %s leaves the pick where it was', async (_what, prepare, message) => {
  prepare();
  await renderInApp(picker(true));
  await press('Use current location');
  const alert = sandbox.calls.find(({ name }) => name === 'dialogs.alert');
  expect(alert?.args.slice(0, 2)).toEqual(['Location', expect.stringMatching(message)]);
  expect(screen.getByText('19.076000, 72.877700')).toBeTruthy();
  expect(screen.getByRole('button', { name: 'Use current location', busy: false })).toBeTruthy();
});
