/** The server knows waste by these words. Never translate them. */
export const WASTAGE_REASONS = ['Expired', 'Damaged', 'Kitchen waste', 'Spoilage'] as const;

export type WastageReason = (typeof WASTAGE_REASONS)[number];

export const reasonText = (reason: WastageReason, note: string): string =>
  [reason, note.trim()].filter(Boolean).join(': ');
