export function TablePickerModal() {
  return null;
}
