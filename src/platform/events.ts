/*
 * Delivers named events synchronously, in order of registration, through one map that `on` fills
 * and `emit` reads.
 */
import type { DeviceEvents, Events } from './types';

type Listener = (payload: never) => void;

const listeners = new Map<keyof DeviceEvents, Set<Listener>>();

export const events: Events = {
  emit(name, ...payload) {
    // Walks a copy, so a listener that adds or removes registrations doesn't change who hears this
    // event.
    for (const listener of [...(listeners.get(name) ?? [])]) {
      try {
        listener(payload[0] as never);
      } catch (error) {
        console.warn(`A listener of "${name}" failed`, error);
      }
    }
  },
  on(name, listener) {
    // A function of its own, so that one listener registered twice is two registrations.
    const registration: Listener = (payload) => listener(payload);
    const known = listeners.get(name) ?? new Set();
    listeners.set(name, known);
    known.add(registration);
    return { remove: () => void known.delete(registration) };
  },
  hasListeners: (name) => (listeners.get(name)?.size ?? 0) > 0,
};
