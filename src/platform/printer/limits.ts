/** How long a printer may take before it counts as gone. */
export interface Limits {
  connectMs: number;
  /** For the transfer of so many bytes. */
  sendMs(byteCount: number): number;
}

const BYTES_PER_SECOND = 4096;

export const PRINTER_LIMITS: Limits = {
  connectMs: 5_000,
  sendMs: (byteCount) => 10_000 + (byteCount / BYTES_PER_SECOND) * 1_000,
};
