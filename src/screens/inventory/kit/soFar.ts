/** A figure while records are still being loaded: "12+", or "–" in place of 0. */
export function soFar(value: number, isComplete: boolean, text: string = String(value)): string {
  if (isComplete) return text;
  return value > 0 ? `${text}+` : '–';
}
