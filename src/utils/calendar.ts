/* Calendar days as texts ("2026-03-05"), which compare as they follow each other. All in the device's calendar. */

export const localYmd = (date: Date = new Date()): string =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-');

/** `days` may be negative. */
export function addDaysYmd(ymd: string, days: number): string {
  const [year = 0, month = 1, day = 1] = ymd.split('-').map(Number);
  return localYmd(new Date(year, month - 1, day + days));
}

/** Whether a typed text is a day that there is: neither "5.3.2026" nor 30 February. */
export const isYmd = (text: string): boolean =>
  /^\d{4}-\d\d-\d\d$/.test(text) && addDaysYmd(text, 0) === text;
