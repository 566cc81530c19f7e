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

/** Rejects when the work takes longer; the work itself goes on. */
export async function withLimit<Result>(
  work: Promise<Result>,
  limitMs: number,
  failure: string,
): Promise<Result> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const limit = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(failure)), limitMs);
  });
  try {
    return await Promise.race([work, limit]);
  } finally {
    clearTimeout(timer);
  }
}
