import type { Paper } from './escposReader';
import { codesOf, pictureOf, textOf } from './receipt';
import { ReceiptPrinter } from './receiptPrinter';
import type { BluetoothSearch } from './relay';

/** A ticket as it lies on a printer. */
export interface PrintJob {
  id: string;
  port: number;
  at: string;
  /** How many came. */
  bytes: number;
  /** The printed rows; a picture row reads "[picture 504x32]". */
  text: string;
  /** What the QR codes on it say. */
  qr: string[];
  cuts: number;
  /** Bytes that no known command explains: empty for a sound ticket. */
  unknown: number[];
  /** Address of the picture of the paper. */
  png: string;
}

interface KeptJob {
  job: PrintJob;
  paper: Paper;
}

const KEPT_JOBS = 500;

export interface PrinterPorts {
  billing: number;
  kitchen: number;
  bar: number;
}

/** The restaurant's receipt printers and what they have printed. */
export class Printers {
  readonly all: readonly ReceiptPrinter[];
  bluetoothSearch: BluetoothSearch = {};
  private kept: KeptJob[] = [];
  private count = 0;

  constructor({ billing, kitchen, bar }: PrinterPorts) {
    const printer = (name: string, port: number, listeningPort: number) =>
      new ReceiptPrinter(name, port, listeningPort, (paper) => this.keep(port, paper));
    this.all = [
      printer('Billing', 9100, billing),
      printer('Kitchen', 9101, kitchen),
      printer('Bar', 9102, bar),
    ];
  }

  /** By the number it is known by. */
  find(port: number): ReceiptPrinter | undefined {
    return this.all.find((printer) => printer.port === port);
  }

  /** Oldest first; `after` is the id of a job that is known already. */
  jobs({ port, after }: { port?: number; after?: string } = {}): PrintJob[] {
    return this.kept
      .map(({ job }) => job)
      .filter((job) => (!port || job.port === port) && (!after || Number(job.id) > Number(after)));
  }

  async picture(id: string): Promise<Buffer | null> {
    const kept = this.kept.find(({ job }) => job.id === id);
    return kept ? pictureOf(kept.paper) : null;
  }

  clear(): void {
    this.kept = [];
  }

  close(): void {
    for (const printer of this.all) printer.close();
  }

  private keep(port: number, paper: Paper): void {
    this.count += 1;
    const id = String(this.count);
    const job: PrintJob = {
      id,
      port,
      at: new Date().toISOString(),
      bytes: paper.byteCount,
      text: textOf(paper),
      qr: codesOf(paper),
      cuts: paper.cuts,
      unknown: paper.unknown,
      png: `/__sandbox/print-jobs/${id}.png`,
    };
    this.kept = [...this.kept, { job, paper }].slice(-KEPT_JOBS);
  }
}

/** Opens the printers; 0 stands for any free port. A port in use rejects with the code "EADDRINUSE". */
export async function createPrinters({
  ports = { billing: 9100, kitchen: 9101, bar: 9102 },
}: {
  ports?: PrinterPorts;
} = {}): Promise<Printers> {
  const printers = new Printers(ports);
  try {
    await Promise.all(printers.all.map((printer) => printer.open()));
  } catch (error) {
    printers.close();
    throw error;
  }
  return printers;
}
