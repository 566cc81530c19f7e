import { isNativeAvailable, PrinterBridge } from './bridge';
import { addressOfPrinter, usePrinterPrefsStore } from './printerPrefsStore';

export type PrinterConnectionState = 'idle' | 'connecting' | 'connected';

let state: PrinterConnectionState = 'idle';
/** The printer that was last asked for; '' when there is none. */
let current = '';

const listeners = new Set<() => void>();
/** By address. */
const connecting = new Map<string, Promise<boolean>>();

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

/** The result belongs to the printer that it was asked for: by now another one may be the current. */
async function reach(address: string): Promise<boolean> {
  const isReached = await PrinterBridge.connectPrinter(address).then(
    () => true,
    () => false,
  );
  connecting.delete(address);
  if (current === address) become(isReached ? 'connected' : 'idle', address);
  return isReached;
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

  /** Connects to the first printer, else to the second. Rejects when neither answers. */
  async connect(address: string, fallbackAddress?: string): Promise<void> {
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
  },

  async disconnect(): Promise<void> {
    if (current) {
      await PrinterBridge.disconnectPrinter(current).catch(() => PrinterBridge.disconnectPrinter(null));
    } else {
      await PrinterBridge.disconnectPrinter(null);
    }
    become('idle', '');
  },

  /**
   * Whether the printer can be reached now; without an address the current printer, else the saved one. Never fails.
   * Whoever asks for a printer that is being connected shares that answer.
   */
  async ensureConnected(address?: string | null): Promise<boolean> {
    const target = (address?.trim() || current || preferredAddress()).trim();
    if (!target || !isNativeAvailable()) return false;
    become('connecting', target);
    const running = connecting.get(target) ?? reach(target);
    connecting.set(target, running);
    return running;
  },
};
