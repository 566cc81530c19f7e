export function BillingPosHeader() {
  return null;
}
