export function DineInCartSheet() {
  return null;
}
