import { useQuery } from '@tanstack/react-query';
import { entityId } from '@/utils/ids';
import { formatDecimal, isRecord, membersOf, unwrapData } from '@/utils/serverValues';
import { shareById } from '@/utils/shareById';
import { rawMaterialAPI } from './api';

export interface Usage {
  totalUsed: number;
  totalWastage: number;
  /** What was used of each ingredient, by its id, in its own unit. */
  usedById: Record<string, number>;
}

export function parseUsageReport(body: unknown): Usage {
  const report = unwrapData(body);
  // Some servers wrap it once more.
  const rows = isRecord(report) ? (report.usage ?? membersOf(report.data).usage ?? report.data) : report;
  const usage: Usage = { totalUsed: 0, totalWastage: 0, usedById: {} };
  for (const row of Array.isArray(rows) ? rows.filter(isRecord) : []) {
    const id = entityId(row.rawMaterial);
    if (!id) continue;
    const used = formatDecimal(row.totalUsed);
    usage.usedById[id] = used;
    usage.totalUsed += used;
    usage.totalWastage += formatDecimal(row.wastage);
  }
  return usage;
}

export const USAGE = ['inventory', 'usage-report'];

const DAYS = 7;

export const useWeeklyUsage = () =>
  useQuery({
    queryKey: [...USAGE, DAYS],
    queryFn: async () => parseUsageReport((await rawMaterialAPI.getUsageReport(DAYS)).data),
    structuralSharing: shareById,
    staleTime: 120_000,
  });
