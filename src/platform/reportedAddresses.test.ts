/*
 * Checks that guests' data is taken out of addresses in breadcrumbs, spans and plain messages.
 */
import { withoutRequestValues } from './reportedAddresses';

const guest = 'https://api.test/api/crm/customers/9000000301/notes?phone=9000000301#Asha';
/**
 * `customers` and `notes` are small letters only and stay; the number becomes `*`, and everything
 * from `?` on is cut off.
 */
const route = 'https://api.test/api/crm/customers/*/notes';

test('no guest’s number leaves the device in the address of a request', () => {
  const breadcrumb = { category: 'xhr', data: { method: 'GET', url: guest, status_code: 200 } };
  expect(withoutRequestValues(breadcrumb)).toEqual({
    category: 'xhr',
    data: { method: 'GET', url: route, status_code: 200 },
  });
  // The query and fragment fields are dropped whole, not cleaned.
  const span = {
    op: 'http.client',
    description: `GET ${guest}`,
    data: { 'http.url': guest, 'http.query': '?phone=9000000301', 'http.fragment': '#Asha' },
  };
  expect(withoutRequestValues(span)).toEqual({
    op: 'http.client',
    description: `GET ${route}`,
    data: { 'http.url': route },
  });
  expect(withoutRequestValues({ message: 'failed: https://api.test/api/orders/64ab%20c' })).toEqual({
    message: 'failed: https://api.test/api/orders/*',
  });
});
