/*
 * Prepares the payment part of a report: a fixed look for each method, and one row per method with
 * its total and share. The keys of the look table also set the order of the rows, so moving an
 * entry there moves it in the reports.
 */
import type { AnyPaymentMethod } from '@/domain/orders/rules/payment';
import type { ReportDashboard } from '@/domain/reports/types';
import { Brand, Colors } from '@/theme';

type Method = AnyPaymentMethod | 'unknown';

export const PAYMENT_META: Record<Method, { icon: string; color: string }> = {
  cash: { icon: '💵', color: '#16A34A' },
  upi: { icon: '📱', color: Brand.primary },
  card: { icon: '💳', color: '#7C3AED' },
  online: { icon: '🌐', color: Brand.primary },
  offline: { icon: '📟', color: Colors.textSecondary },
  unknown: { icon: '💰', color: Colors.textHint },
};

/** Every report lists the methods in this order. */
const PAYMENT_METHOD_ORDER = Object.keys(PAYMENT_META) as Method[];

export interface PaymentRow {
  method: Method;
  total: number;
  /** The part of the revenue, in percent. */
  percent: number;
}

/**
 * Without revenue the share is 0 instead of a division by zero. Rounded shares needn't add up to
 * 100: three equal parts give 33 each.
 */
export const shareOf = (part: number, revenue: number): number =>
  revenue > 0 ? Math.round((part / revenue) * 100) : 0;

/** All methods, including those with which nobody has paid. */
export function mergedPaymentRows(payments: ReportDashboard['payments'], revenue: number): PaymentRow[] {
  // Totals are looked up by method, so a second entry for the same method would replace the first,
  // not add to it.
  const totals = new Map(payments.map(({ method, total }) => [method, total]));
  return PAYMENT_METHOD_ORDER.map((method) => {
    const total = totals.get(method) ?? 0;
    return { method, total, percent: shareOf(total, revenue) };
  });
}
