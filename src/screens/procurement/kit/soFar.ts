/** A figure over records of which more may come: "12+", and no 0 before the last one was read. */
export function soFar(value: number, isComplete: boolean, text: string = String(value)): string {
  if (isComplete) return text;
  return value > 0 ? `${text}+` : '–';
}
