import type { ReportDashboard } from '@/domain/reports/types';
import type { MessageKey } from '@/i18n';
import { Brand, Colors } from '@/theme';

/** Every report lists the methods in this order. */
const PAYMENT_METHOD_ORDER = ['cash', 'upi', 'card', 'online', 'offline', 'unknown'] as const;

type PaymentMethod = (typeof PAYMENT_METHOD_ORDER)[number];

export const PAYMENT_META: Record<PaymentMethod, { label: MessageKey; icon: string; color: string }> = {
  cash: { label: 'payMethodCash', icon: '💵', color: '#16A34A' },
  upi: { label: 'payMethodUpi', icon: '📱', color: Brand.primary },
  card: { label: 'payMethodCard', icon: '💳', color: '#7C3AED' },
  online: { label: 'payMethodOnline', icon: '🌐', color: Brand.primary },
  offline: { label: 'payMethodOffline', icon: '📟', color: Colors.textSecondary },
  unknown: { label: 'payMethodOther', icon: '💰', color: Colors.textHint },
};

export interface PaymentRow {
  method: PaymentMethod;
  total: number;
  /** The part of the revenue, in percent. */
  percent: number;
}

export const shareOf = (part: number, revenue: number): number =>
  revenue > 0 ? Math.round((part / revenue) * 100) : 0;

/** All methods, including those with which nobody has paid. */
export function mergedPaymentRows(payments: ReportDashboard['payments'], revenue: number): PaymentRow[] {
  const totals = new Map(payments.map(({ method, total }) => [method, total]));
  return PAYMENT_METHOD_ORDER.map((method) => {
    const total = totals.get(method) ?? 0;
    return { method, total, percent: shareOf(total, revenue) };
  });
}
