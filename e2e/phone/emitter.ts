/**
 * Keeps a set of listeners for each event name and calls them synchronously, in the order they
 * were added, when that event is emitted.
 */
type Listener = (...args: unknown[]) => void;

/** The class that Expo's native half gives its modules and objects. */
export class EventEmitter {
  private readonly listeners = new Map<string, Set<Listener>>();

  addListener(event: string, listener: Listener) {
    this.listeners.set(event, (this.listeners.get(event) ?? new Set()).add(listener));
    return { remove: () => this.removeListener(event, listener) };
  }

  removeListener(event: string, listener: Listener): void {
    this.listeners.get(event)?.delete(listener);
  }

  removeAllListeners(event: string): void {
    this.listeners.delete(event);
  }

  emit(event: string, ...args: unknown[]): void {
    // Goes over a copy, so a listener that removes itself or adds another doesn't change who hears
    // this event.
    for (const listener of [...(this.listeners.get(event) ?? [])]) listener(...args);
  }

  release(): void {}

  listenerCount(event: string): number {
    return this.listeners.get(event)?.size ?? 0;
  }
}
