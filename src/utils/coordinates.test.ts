/*
 * Checks how positions are read from server records and typed texts, and how they are written for
 * sending, display and map links. Server values and typed texts go through the same number reading
 * and the same bounds.
 */
import {
  coordsToPayload,
  formatCoord,
  googleMapsSearchUrl,
  isValidLatLngPair,
  parseLatLngFromRecord,
  parseRestaurantLocation,
} from './coordinates';

const delhi = { lat: 28.6139, lng: 77.209 };

// The pair has the longitude first. 90.0001 is rejected as a latitude, though it would do as a
// longitude.
test.each([
  [{ coordinates: [77.209, 28.6139] }, delhi],
  [{ coordinates: [' 77.209 ', '28.6139'] }, delhi],
  [{ coordinates: [77.209] }, null],
  [[77.209, 28.6139], null],
  [{ coordinates: [null, ''] }, null],
  [{ coordinates: [77.209, 90.0001] }, null],
])('the location %j is %j', (location, point) => {
  expect(parseRestaurantLocation(location)).toEqual(point);
});

// A longitude of 200 spoils `location`, so the flat fields step in. Null gives way to `lat`, but
// an empty text does not.
test.each([
  [{ location: { coordinates: [77.209, 28.6139] }, latitude: 1, longitude: 2 }, delhi],
  [
    { location: { coordinates: [200, 28] }, latitude: '12.5', longitude: '77' },
    { lat: 12.5, lng: 77 },
  ],
  [
    { latitude: null, lat: 12.5, lng: 77 },
    { lat: 12.5, lng: 77 },
  ],
  [{ latitude: '', lat: 12.5, longitude: 77 }, null],
  [null, null],
])('the record %j stands at %j', (record, point) => {
  expect(parseLatLngFromRecord(record)).toEqual(point);
});

test.each([
  ['', '  ', { latitude: '', longitude: '' }],
  ['28.61390', '77.2090', { latitude: '28.6139', longitude: '77.209' }],
  ['28.6', '', null],
  ['91', '10', null],
  ['north', '77', null],
  // Two typing errors must not clear the stored position.
  ['28,6', '77,2', null],
])('typed %p and %p are sent as %j', (latitude, longitude, payload) => {
  expect(coordsToPayload(latitude, longitude)).toEqual(payload);
});

test('bounds, texts and links', () => {
  expect([isValidLatLngPair(90, -180), isValidLatLngPair(90.0001, 0)]).toEqual([true, false]);
  expect([formatCoord(28.6139), formatCoord(28.6139, 2)]).toEqual(['28.613900', '28.61']);
  // Reading the query back through URL undoes the encoding of the comma.
  expect(new URL(googleMapsSearchUrl(28.6139, 77.209)).searchParams.get('query')).toBe('28.6139,77.209');
});
