import { create } from 'zustand';
import { currentTexts } from '@/i18n/currentTexts';
import { isCancelled, isServerFault } from '@/server/http/errors';
import {
  type NotificationCategory,
  type NotificationPriority,
  useNotificationPreferencesStore,
} from './notificationPreferencesStore';
import { classifyToast, isBadNews, isPrinterWarning, isRoutineUiNoise, toastText } from './toastRules';

export interface ToastRequest {
  title: string;
  subtitle?: string;
  durationMs?: number;
  /** Taken from the words when missing, like the category. Only "high" and "critical" show by default. */
  priority?: NotificationPriority;
  category?: NotificationCategory;
  id?: string;
  actionLabel?: string;
  onAction?: () => void;
}

export interface ToastPayload extends ToastRequest {
  id: string;
  durationMs: number;
  priority: NotificationPriority;
  category: NotificationCategory;
  /** How many requests this toast stands for. */
  count: number;
  /** Something went wrong, and the card says so. */
  failed: boolean;
  weight: Weight;
}

/**
 * How toasts weigh against each other: what the user did counts more than what happened elsewhere, and a failure more than a
 * success.
 */
const NEWS = 0;
const DONE = 1;
const FAILURE = 2;
type Weight = typeof NEWS | typeof DONE | typeof FAILURE;

interface ToastStore {
  /** The toast on screen, if any, and behind it what waits until that has had its time. */
  queue: ToastPayload[];
  /** The id of the toast that stands for the request, shown or not; "" when the request was dropped. */
  enqueue(request: ToastRequest): string;
  shift(): void;
}

const REPEAT_WINDOW_MS = 10_000;
const PRINTER_REPEAT_WINDOW_MS = 300_000;
const DEFAULT_DURATION_MS = 1_800;
const LONGEST_MS = 4_200;
const DONE_MS = 2_600;
const longestMs = (priority: NotificationPriority) => (priority === 'critical' ? LONGEST_MS : 1_800);

interface RepeatRecord {
  id: string;
  lastAt: number;
  count: number;
}

/** What was asked for lately, shown or not, by category, priority and words. */
const recent = new Map<string, RepeatRecord>();

function pruneRecent(now: number): void {
  for (const [key, record] of recent) {
    const keepMs = /printer|print failed/.test(key) ? PRINTER_REPEAT_WINDOW_MS : REPEAT_WINDOW_MS;
    if (Math.abs(now - record.lastAt) > keepMs) recent.delete(key);
  }
}

const isSameText = (a: ToastPayload, b: ToastPayload) => a.title === b.title && a.subtitle === b.subtitle;

/**
 * A newer toast takes the place of one that weighs no more. A failure is replaced only when the same failure comes again.
 */
function withToast(queue: readonly ToastPayload[], toast: ToastPayload): ToastPayload[] {
  const gives = (other: ToastPayload) =>
    other.weight === FAILURE ? isSameText(other, toast) : other.weight <= toast.weight;
  const [shown, ...waiting] = queue;
  if (!shown || gives(shown)) return [toast, ...waiting];
  const others = waiting.filter((other) => other.weight !== toast.weight || !gives(other));
  return [shown, ...[...others, toast].sort((a, b) => b.weight - a.weight)];
}

const newId = () => `toast-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 9)}`;

export const useToastStore = create<ToastStore>()((set) => ({
  queue: [],

  enqueue: (request) => {
    const title = (request.title ?? '').trim();
    const subtitle = (request.subtitle ?? '').trim();
    const text = toastText(title, subtitle);
    if (!title) return '';
    if (!request.onAction && isRoutineUiNoise(text)) return '';

    const inferred = classifyToast(text);
    const priority = request.priority || inferred.priority;
    const category = request.category || inferred.category;
    const id = request.id || newId();
    const now = Date.now();

    const key = `${category}:${priority}:${title.toLowerCase()}:${subtitle.toLowerCase()}`;
    const windowMs = isPrinterWarning(text) ? PRINTER_REPEAT_WINDOW_MS : REPEAT_WINDOW_MS;
    pruneRecent(now);
    const earlier = recent.get(key);
    if (earlier && now - earlier.lastAt <= windowMs) {
      earlier.lastAt = now;
      earlier.count += 1;
      const { id: shownId, count } = earlier;
      set(({ queue }) => ({
        queue: queue.map((toast) => (toast.id === shownId ? { ...toast, count } : toast)),
      }));
      return shownId;
    }
    recent.set(key, { id, lastAt: now, count: 1 });

    if (!useNotificationPreferencesStore.getState().canPopup(priority, category)) return id;
    const toast = {
      ...request,
      id,
      title,
      subtitle: subtitle || undefined,
      durationMs: Math.min(request.durationMs ?? DEFAULT_DURATION_MS, longestMs(priority)),
      priority,
      category,
      count: 1,
      failed: isBadNews(text),
      weight: NEWS,
    } as const;
    set(({ queue }) => ({ queue: withToast(queue, toast) }));
    return id;
  },

  shift: () => set(({ queue }) => ({ queue: queue.slice(1) })),
}));

/**
 * Tells the user something in passing. Whether it becomes a card on screen is decided by the toast's priority and the
 * user's preferences; by default only "high" and "critical" do. For what has failed take `showToastFailure`.
 */
export function showToastSuccess(request: ToastRequest): void {
  useToastStore.getState().enqueue({ ...request, durationMs: request.durationMs ?? 2_600 });
}

/**
 * A write waits on the device for the network: neither a success nor a failure. `cause`: what went wrong, where the write had
 * been sent.
 */
export function showToastQueued(cause?: unknown): void {
  const { writeQueued, writeQueuedFault, writeQueuedSignOut } = currentTexts();
  const title = isServerFault(cause)
    ? writeQueuedFault
    : isCancelled(cause)
      ? writeQueuedSignOut
      : writeQueued;
  showAlways({ title }, DONE_MS, DONE);
}

/** Shows the toast whatever it says, and even if the same was said a moment ago. */
function showAlways(request: ToastRequest, longest: number, weight: Weight): void {
  const { title, subtitle = '', durationMs = longest } = request;
  const { category } = classifyToast(toastText(title, subtitle));
  const toast: ToastPayload = {
    category,
    ...request,
    id: newId(),
    priority: 'high',
    durationMs: Math.min(durationMs, longest),
    count: 1,
    failed: weight === FAILURE,
    weight,
  };
  useToastStore.setState(({ queue }) => ({ queue: withToast(queue, toast) }));
}

/**
 * Tells the user that something he waits for has failed. It always shows, for silence would look like success: no
 * preference keeps it off the screen, no routine word ("could not be saved"), and no equal failure a moment ago.
 */
export const showToastFailure = (request: ToastRequest): void => showAlways(request, LONGEST_MS, FAILURE);

/**
 * Tells the user that what he has just done has worked. It always shows too: "Saved" is no routine news to whoever has
 * tapped the switch.
 */
export const showToastDone = (request: ToastRequest): void => showAlways(request, DONE_MS, DONE);

/** What was told as done has failed after all. */
export const takeToastBack = (title: string): void =>
  useToastStore.setState(({ queue }) => ({ queue: queue.filter((toast) => toast.title !== title) }));
