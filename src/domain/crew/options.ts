/** In the order in which they are offered. */
export const CREW_ROLE_OPTIONS = [
  { value: 'crew_member', label: 'Crew Member' },
  { value: 'kitchen_supervisor', label: 'Kitchen Supervisor' },
  { value: 'packing_staff', label: 'Packing Staff' },
  { value: 'beverage_staff', label: 'Beverage Staff' },
  { value: 'dessert_staff', label: 'Dessert Staff' },
] as const;

/**
 * An unknown role isn't refused: its underscores become spaces and its letter case stays. So
 * 'packing_staff' gives 'Packing Staff' from the list, while a role outside the list such as
 * 'head_chef' gives 'head chef'. An empty role gives ''.
 */
export const roleLabel = (role: string): string =>
  CREW_ROLE_OPTIONS.find(({ value }) => value === role)?.label ?? role.replaceAll('_', ' ');

/** The rights of a new account. */
export const DEFAULT_CREW_PERMISSIONS: readonly string[] = [
  'crew.view.orders',
  'crew.print.kot',
  'crew.reprint.kot',
  'crew.update.status',
  'crew.manage.printer',
];

/** How the crew's own app behaves. `isOn`: unless the owner says otherwise. */
export const CREW_SETTING_OPTIONS = [
  { key: 'autoPrint', label: 'Auto Print', isOn: true },
  { key: 'voiceNotification', label: 'Voice Notification', isOn: true },
  { key: 'vibration', label: 'Vibration', isOn: true },
  { key: 'sound', label: 'Sound', isOn: true },
  { key: 'autoOpenNewOrders', label: 'Auto Open New Orders', isOn: true },
  { key: 'duplicatePrint', label: 'Duplicate Copies', isOn: false },
  { key: 'printRevisedKot', label: 'Print Revised KOT', isOn: true },
  { key: 'printCancelledKot', label: 'Print Cancelled KOT', isOn: true },
  { key: 'allowManualReprint', label: 'Allow Manual Reprint', isOn: true },
  { key: 'showCustomerNotes', label: 'Show Customer Notes', isOn: true },
  { key: 'printItemModifiers', label: 'Print Item Modifiers', isOn: true },
] as const;

/**
 * Derived from the options above, so a new setting needs an entry there and nowhere else;
 * `duplicatePrint` comes out false and `sound` true. The type takes any string as a key, but a key
 * that isn't among the options gives undefined at run time.
 */
export const DEFAULT_CREW_SETTINGS: Readonly<Record<string, boolean>> = Object.fromEntries(
  CREW_SETTING_OPTIONS.map(({ key, isOn }) => [key, isOn]),
);
