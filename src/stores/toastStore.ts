import { create } from 'zustand';
import {
  type NotificationCategory,
  type NotificationPriority,
  useNotificationPreferencesStore,
} from './notificationPreferencesStore';
import { classifyToast, isPrinterWarning, isRoutineUiNoise, toastText } from './toastRules';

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
  /** Something went wrong: the card says so, and routine words ("could not be saved") don't silence it. */
  failed?: boolean;
}

export interface ToastPayload extends ToastRequest {
  id: string;
  durationMs: number;
  priority: NotificationPriority;
  category: NotificationCategory;
  /** How many requests this toast stands for. */
  count: number;
}

interface ToastStore {
  /** The toast on screen, if any: a newer one takes its place. */
  queue: ToastPayload[];
  /** The id of the toast that stands for the request, shown or not; "" when the request was dropped. */
  enqueue(request: ToastRequest): string;
  shift(): void;
}

const REPEAT_WINDOW_MS = 10_000;
const PRINTER_REPEAT_WINDOW_MS = 300_000;
const DEFAULT_DURATION_MS = 1_800;
const longestMs = (priority: NotificationPriority) => (priority === 'critical' ? 4_200 : 1_800);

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
    if (now - record.lastAt > keepMs) recent.delete(key);
  }
}

const newId = () => `toast-${Date.now().toString(36)}-${Math.random().toString(36).slice(2, 9)}`;

export const useToastStore = create<ToastStore>()((set) => ({
  queue: [],

  enqueue: (request) => {
    const title = (request.title ?? '').trim();
    const subtitle = (request.subtitle ?? '').trim();
    const text = toastText(title, subtitle);
    if (!title) return '';
    if (!request.onAction && !request.failed && isRoutineUiNoise(text)) return '';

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
    const durationMs = Math.min(request.durationMs ?? DEFAULT_DURATION_MS, longestMs(priority));
    set({
      queue: [
        { ...request, id, title, subtitle: subtitle || undefined, durationMs, priority, category, count: 1 },
      ],
    });
    return id;
  },

  shift: () => set(({ queue }) => ({ queue: queue.slice(1) })),
}));

/**
 * Tells the user something in passing. Whether it becomes a card on screen is decided by the toast's priority and the
 * user's preferences; by default only "high" and "critical" do.
 */
export function showToastSuccess(request: ToastRequest): void {
  useToastStore.getState().enqueue({ durationMs: 2_600, ...request });
}

/** Tells the user that something went wrong: always of high priority at least, for a failure nobody sees is no message. */
export function showToastFailure(request: ToastRequest): void {
  showToastSuccess({ priority: 'high', failed: true, ...request });
}
