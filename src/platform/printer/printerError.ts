/** Why a printer didn't take a job. */
export class PrinterError extends Error {
  override readonly name = 'PrinterError';

  constructor(
    message: string,
    /** True only when not one byte left this device: then a second try can't print twice. */
    readonly nothingSent: boolean,
  ) {
    super(message);
  }
}

export const isNothingSent = (error: unknown): boolean => error instanceof PrinterError && error.nothingSent;
