import { isIP } from 'node:net';

interface Headers {
  host?: string;
  origin?: string;
}

function hostOf(address: string): URL | undefined {
  try {
    return new URL(address);
  } catch {
    return undefined;
  }
}

const isThisMachine = ({ hostname }: URL) => ['localhost', '127.0.0.1', '[::1]'].includes(hostname);

/**
 * Whether a request may come in. The sandbox asks nobody for a password, so any web page that is open in the same browser
 * could read and change everything. The browser names the page in `Origin`. The name in `Host` proves nothing: a stranger
 * can point a name of his own at this computer.
 */
export function isWelcome({ host = '', origin }: Headers): boolean {
  const own = hostOf(`http://${host}`);
  if (!own || (own.hostname !== 'localhost' && isIP(own.hostname.replace(/^\[|\]$/g, '')) === 0))
    return false;
  const page = origin === undefined ? own : hostOf(origin);
  return page !== undefined && (isThisMachine(page) || page.host === own.host);
}
