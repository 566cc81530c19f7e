import { getErrorMessage, getServerMessage } from '@/server/http/errors';
import { isRecord, readText } from '@/utils/serverValues';

/** One thing that an order lacks. The quantities are there only when the server's text tells them. */
export interface StockErrorLine {
  ingredient: string;
  need?: string;
  have?: string;
  unit?: string;
  raw: string;
}

/** Why the server refused an order: a shortage, or a dish that is gone. */
export interface OrderStockError {
  title: string;
  lines: StockErrorLine[];
  message: string;
}

/** Null when the failure is about something else. */
export function parseOrderStockError(error: unknown): OrderStockError | null {
  const text = getServerMessage(error) || getErrorMessage(error);
  const listed = listedErrors(error);
  const isAboutStock = listed.length > 0 || /stock|available|blocked|insufficient/i.test(text);
  if (!text || !isAboutStock) return null;
  const lines = (listed.length > 0 ? listed : [text]).map(readStockLine);
  return { title: 'Order blocked', lines, message: lines.map((line) => `• ${describe(line)}`).join('\n') };
}

export const formatOrderStockAlert = ({ title, message }: OrderStockError) => ({ title, message });

export function extractCreateOrderError(error: unknown): string {
  const stockError = parseOrderStockError(error);
  if (stockError) return stockError.message;
  const text = getServerMessage(error) || getErrorMessage(error) || 'Order failed';
  return /not found and no snapshot/i.test(text)
    ? 'A menu item in this cart is no longer on the menu. Remove it and add again from the menu grid.'
    : text;
}

function listedErrors(error: unknown): string[] {
  const response = isRecord(error) && isRecord(error.response) ? error.response : {};
  const errors = isRecord(response.data) ? response.data.errors : null;
  if (!Array.isArray(errors)) return [];
  return errors
    .map((entry) => readText(isRecord(entry) ? entry.message : entry))
    .filter((text) => text !== '');
}

/** "Insufficient Paneer (need 3 kg, have 2 kg)" */
const SHORTAGE = /^insufficient\s+(.+?)\s*\(need\s+([\d.]+)\s*([^,]*),\s*have\s+([\d.]+)\s*([^)]*)\)/i;
const GONE = /\s+is not available\.?$/i;

function readStockLine(raw: string): StockErrorLine {
  const [, ingredient, need, neededUnit, have, unit] = SHORTAGE.exec(raw) ?? [];
  if (ingredient) return { ingredient, need, have, unit: (neededUnit || unit || '').trim(), raw };
  return { ingredient: raw.replace(GONE, '').replace(/^insufficient\s+/i, ''), raw };
}

function describe({ ingredient, need, have, unit, raw }: StockErrorLine): string {
  const inUnit = unit ? ` ${unit}` : '';
  if (need && have) return `${ingredient} — only ${have}${inUnit} left, need ${need}${inUnit}`;
  return /is not available/i.test(raw) ? `${ingredient} — out of stock` : raw;
}
