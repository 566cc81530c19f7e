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
 * Whether somebody may talk to the sandbox. It asks nobody for a password before it shows and changes everything, so any
 * other web page that is open in the same browser would be free to do so. Pages name themselves in `Origin`; a name in
 * `Host` could be one that a stranger has pointed here.
 */
export function isWelcome({ host = '', origin }: Headers): boolean {
  const own = hostOf(`http://${host}`);
  if (!own || (own.hostname !== 'localhost' && isIP(own.hostname.replace(/^\[|\]$/g, '')) === 0))
    return false;
  const page = origin === undefined ? own : hostOf(origin);
  return page !== undefined && (isThisMachine(page) || page.host === own.host);
}
