import { destinationOf } from './destination';

const typed = {
  deliveryAddress: '4 Lake Road ',
  deliveryLandmark: '',
  deliveryPincode: '411038',
  guestCount: 6,
  vehicleNumber: 'MH12',
};

test.each([
  ['delivery', ['Deliver to 4 Lake Road, 411038']],
  ['dine_in_reservation', ['Guests 6']],
  ['pickup', ['Vehicle MH12']],
  [undefined, ['Deliver to 4 Lake Road, 411038', 'Guests 6', 'Vehicle MH12']],
])('of the type %s only what was asked for counts', (preOrderFulfillmentType, lines) => {
  const found = destinationOf({ ...typed, preOrderFulfillmentType });
  expect(found.map(({ title, text }) => `${title} ${text}`)).toEqual(lines);
});
