import type { PosOrder } from '@/domain/orders/types';
import { statusOrPending } from './fields';
import { isOrderPaidOnServer } from './payment';

export type OrderBucket = 'cancelled' | 'ready-paid' | 'in-progress' | 'needs-action';

const isInProgress = (status: string) => status === 'preparing' || status === 'assigned';

export function getOrderBucket(order: PosOrder): OrderBucket {
  const status = statusOrPending(order);
  if (status === 'cancelled') return 'cancelled';
  if (isOrderPaidOnServer(order)) return 'ready-paid';
  return isInProgress(status) ? 'in-progress' : 'needs-action';
}

const STATES = {
  cancelled: {
    badge: { label: 'Cancelled', tone: 'danger', iconKey: 'close' },
    pill: { label: 'CANCELLED', pill: 'danger' },
  },
  paid: {
    badge: { label: 'Paid', tone: 'success', iconKey: 'check' },
    pill: { label: 'PAID', pill: 'paid' },
  },
  inProgress: {
    badge: { label: 'In progress', tone: 'info', iconKey: 'clock' },
    pill: { label: 'IN PROGRESS', pill: 'progress' },
  },
  ready: {
    badge: { label: 'Ready', tone: 'success', iconKey: 'ready' },
    pill: { label: 'READY', pill: 'ready' },
  },
  fresh: {
    badge: { label: 'New', tone: 'warning', iconKey: 'flash' },
    pill: { label: 'NEW', pill: 'new' },
  },
} as const;

function stateOf(order: PosOrder) {
  const status = statusOrPending(order);
  if (status === 'cancelled') return STATES.cancelled;
  if (isOrderPaidOnServer(order)) return STATES.paid;
  if (isInProgress(status)) return STATES.inProgress;
  return status === 'ready' || status === 'served' ? STATES.ready : STATES.fresh;
}

export const getStatusBadge = (order: PosOrder) => stateOf(order).badge;
export const getStatusPill = (order: PosOrder) => stateOf(order).pill;
