export interface TcpPrinterAddress {
  host: string;
  port: number;
}

const DEFAULT_PRINTER_PORT = 9100;

const SCHEME = /^(?:tcp|wifi|lan):\/\//i;
/** Groups above 255 pass on purpose: such an address belongs to the network, not to a Bluetooth device. */
const DOTTED_IPV4 = /^\d{1,3}(?:\.\d{1,3}){3}(?::\d+)?$/;

const toPort = (value: number): number =>
  Number.isNaN(value) || value === 0 ? DEFAULT_PRINTER_PORT : Math.min(65535, Math.max(1, value));

/** Network printers carry one of the schemes or a bare IPv4 address; everything else is a Bluetooth address. */
export function isTcpPrinterAddress(address: string | null | undefined): boolean {
  const text = (address ?? '').trim();
  return SCHEME.test(text) || DOTTED_IPV4.test(text);
}

export function parseTcpPrinterAddress(address: string | null | undefined): TcpPrinterAddress | null {
  if (!isTcpPrinterAddress(address)) return null;
  const [host = '', ...port] = (address ?? '').trim().replace(SCHEME, '').split(':');
  return host.trim() ? { host: host.trim(), port: toPort(Number.parseInt(port.join(':'), 10)) } : null;
}

export function buildTcpPrinterAddress(host: string, port: number = DEFAULT_PRINTER_PORT): string {
  return `tcp://${host.trim()}:${toPort(port)}`;
}

/** The one form of an address that is saved in several. Android knows Bluetooth devices by capitals only. */
export function uniformPrinterAddress(address: string): string {
  const target = parseTcpPrinterAddress(address);
  return target ? buildTcpPrinterAddress(target.host, target.port) : address.trim().toUpperCase();
}
