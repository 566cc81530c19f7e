import { succeeds } from '@/utils/succeeds';
import { isNativeAvailable, PrinterBridge } from './bridge';
import { addressOfPrinter, usePrinterPrefsStore } from './printerPrefsStore';

export type PrinterConnectionState = 'idle' | 'connecting' | 'connected';

let state: PrinterConnectionState = 'idle';
/** The printer that was last asked for; '' when there is none. */
let current = '';

const listeners = new Set<() => void>();
/** By address. */
const asked = new Map<string, Promise<boolean>>();

function become(nextState: PrinterConnectionState, address: string): void {
  if (state === nextState && current === address) return;
  state = nextState;
  current = address;
  for (const listener of [...listeners]) listener();
}

function preferredAddress(): string {
  const { kitchenPrinter, billingPrinter } = usePrinterPrefsStore.getState();
  return addressOfPrinter(kitchenPrinter) || addressOfPrinter(billingPrinter);
}

/**
 * Whether a printer can be reached now. Never fails, and leaves the current printer as it is. While a printer is being
 * asked, all callers get the same answer. `answers.ts` keeps it.
 */
export function askPrinter(address: string): Promise<boolean> {
  const target = address.trim();
  if (!target || !isNativeAvailable()) return Promise.resolve(false);
  const running = asked.get(target);
  if (running) return running;
  const answer = succeeds(PrinterBridge.connectPrinter(target)).finally(() => asked.delete(target));
  asked.set(target, answer);
  return answer;
}

/** The printer that the device talks to. Prints don't need it: each brings its own address. */
export const printerConnection = {
  getState: () => state,
  getAddress: () => current,
  /** Calls `listener` when the state or the address changes. */
  subscribe(listener: () => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },

  /** Connects to the first printer, else to the second; resolves with the one that answered, rejects when neither does. */
  async connect(address: string, fallbackAddress?: string): Promise<string> {
    const fallback = fallbackAddress?.trim();
    let target = address.trim();
    become('connecting', target);
    try {
      await PrinterBridge.connectPrinter(target).catch((error) => {
        if (!fallback || fallback === target) throw error;
        target = fallback;
        become('connecting', target);
        return PrinterBridge.connectPrinter(target);
      });
    } catch (error) {
      become('idle', '');
      throw error;
    }
    become('connected', target);
    return target;
  },

  /** Lets go of one printer; without an address of the current one, or of all. */
  async disconnect(address?: string): Promise<void> {
    if (address) {
      await PrinterBridge.disconnectPrinter(address);
    } else if (current) {
      await PrinterBridge.disconnectPrinter(current).catch(() => PrinterBridge.disconnectPrinter(null));
    } else {
      await PrinterBridge.disconnectPrinter(null);
    }
    if (!address || current === address) become('idle', '');
  },

  /**
   * Makes a printer the current one; without an address it stays, or is the saved one. Resolves with whether it can be
   * reached now; never fails.
   */
  async ensureConnected(address?: string | null): Promise<boolean> {
    const target = (address?.trim() || current || preferredAddress()).trim();
    if (!target || !isNativeAvailable()) return false;
    become('connecting', target);
    const isReached = await askPrinter(target);
    // Meanwhile another printer may have become the current one.
    if (current === target) become(isReached ? 'connected' : 'idle', target);
    return isReached;
  },
};
