/*
 * Checks how printer addresses are told apart, parsed and built, above all at the edges: missing
 * hosts, unreadable ports and ports out of range.
 */
import { buildTcpPrinterAddress, isTcpPrinterAddress, parseTcpPrinterAddress } from './address';

// A port that can't be read becomes 9100, and 70000 is cut to 65535. A scheme without a host leads
// to null.
test.each([
  ['tcp://192.168.1.50:9100', { host: '192.168.1.50', port: 9100 }],
  [' 192.168.1.77 ', { host: '192.168.1.77', port: 9100 }],
  ['192.168.1.77:70000', { host: '192.168.1.77', port: 65535 }],
  ['LAN://printer-7:abc', { host: 'printer-7', port: 9100 }],
  ['wifi://:9100', null],
  ['printer-7', null],
  ['00:11:22:33:44:55', null],
  ['', null],
  [null, null],
])('%p leads to %p', (address, target) => {
  expect(parseTcpPrinterAddress(address)).toEqual(target);
});

test('network addresses are told from Bluetooth ones', () => {
  // A scheme alone makes it a network address, even where parsing then finds no host.
  expect(['999.1.1.1', 'LAN://x', 'wifi://:9100'].map(isTcpPrinterAddress)).toEqual([true, true, true]);
  expect(['printer.local', '00:11:22:33:44:55', '1.2.3', undefined].map(isTcpPrinterAddress)).toEqual(
    Array(4).fill(false),
  );
});

// Zero and NaN stand for no port and give 9100; other numbers are moved into 1 to 65535, so -4
// becomes 1.
test('an address is built with a port that exists', () => {
  expect(buildTcpPrinterAddress(' 192.168.1.50 ', 0)).toBe('tcp://192.168.1.50:9100');
  expect(buildTcpPrinterAddress('printer-7', 99999)).toBe('tcp://printer-7:65535');
  expect(buildTcpPrinterAddress('printer-7', Number.NaN)).toBe('tcp://printer-7:9100');
  expect(buildTcpPrinterAddress('printer-7', -4)).toBe('tcp://printer-7:1');
});
