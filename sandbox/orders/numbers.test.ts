import { billNumberText } from './numbers';

const may = Date.parse('2025-05-15T10:00:00Z');

test.each([
  ['sequential', may, 'INV-000124'],
  ['date_sequential', may, 'INV-20250515-000124'],
  // Half past midnight in India.
  ['date_sequential', Date.parse('2025-05-15T19:00:00Z'), 'INV-20250516-000124'],
  ['branch_sequential', may, 'PUNE01-000124'],
  ['fy_sequential', may, 'FY25-26-000124'],
  ['fy_sequential', Date.parse('2026-03-31T18:29:59Z'), 'FY25-26-000124'],
  ['fy_sequential', Date.parse('2026-03-31T18:30:00Z'), 'FY26-27-000124'],
] as const)('a bill number, %s', (invoiceNumberFormat, atMs, text) => {
  const settings = { invoicePrefix: 'INV', invoiceNumberFormat, branchCode: 'PUNE01-WEST' };
  expect(billNumberText(settings, 124, atMs)).toBe(text);
});

test('a branch without a code, and a long sequence', () => {
  const settings = {
    invoicePrefix: 'INV',
    invoiceNumberFormat: 'branch_sequential',
    branchCode: ' ',
  } as const;
  expect(billNumberText(settings, 1234567, may)).toBe('RST-1234567');
});
