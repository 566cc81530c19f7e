import { crash } from '@/platform/crash';
import { isRecord, type UnknownRecord } from '@/utils/serverValues';

export type PosEventLevel = 'info' | 'warning' | 'error';

const MAX_KEYS = 32;
const MAX_TEXT = 200;
const MAX_DEPTH = 5;

const SENSITIVE_KEYS = new Set([
  'email',
  'phone',
  'customer',
  'customername',
  'items',
  'payload',
  'body',
  'headers',
  'cookie',
  'set-cookie',
  'card',
  'pan',
  'cvv',
]);
const SENSITIVE_WORDS = /token|secret|password|auth/;

/** Reports an operational event to the crash-reporting service, if the build has one. Never fails, never waits. */
export function capturePosEvent(name: string, payload?: unknown, level: PosEventLevel = 'info'): void {
  try {
    if (!crash.enabled()) return;
    const context = isRecord(payload) ? sanitizePosEventPayload(payload) : {};
    crash.message(`pos:${name}`, {
      level,
      tags: { pos_event: name },
      contexts: Object.keys(context).length > 0 ? { pos: context } : undefined,
    });
  } catch {
    // A report must never disturb the work that it reports on.
  }
}

/** Keeps customers' and session data out of a report, and the report small. */
export function sanitizePosEventPayload(payload: UnknownRecord, depth = 0): UnknownRecord {
  if (depth > MAX_DEPTH) return { _truncated: true };
  const entries = Object.entries(payload);
  const clean: UnknownRecord = {};
  for (const [key, value] of entries.slice(0, MAX_KEYS)) {
    clean[key] = keyLooksSensitive(key) ? '[redacted]' : sanitizeValue(value, depth);
  }
  if (entries.length > MAX_KEYS) clean._omittedKeys = true;
  return clean;
}

function keyLooksSensitive(key: string): boolean {
  const name = key.toLowerCase();
  return SENSITIVE_KEYS.has(name) || SENSITIVE_WORDS.test(name);
}

function sanitizeValue(value: unknown, depth: number): unknown {
  if (Array.isArray(value)) return `[array:${value.length}]`;
  if (isRecord(value)) return sanitizePosEventPayload(value, depth + 1);
  if (typeof value === 'string' && value.length > MAX_TEXT) return `${value.slice(0, MAX_TEXT)}…`;
  return value;
}

/** A hook for a developer's own logging. */
export function devLog(..._args: unknown[]): void {}

/** For whoever develops the app: what went wrong in the background and is made good later. */
export function devWarn(...args: unknown[]): void {
  if (process.env.NODE_ENV === 'development') console.warn(...args);
}
