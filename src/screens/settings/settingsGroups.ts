import type { IconName } from '@/components/Icon';
import { isRawMaterialManagementEnabled } from '@/domain/restaurant/settings';
import { isPlayStoreDistribution, LEGAL_URLS } from '@/domain/support/contacts';
import { signOut } from '@/domain/sync/signOut';
import { type AppLanguage, type MessageKey, type TranslationTable, translations } from '@/i18n';
import type { AppRoute } from '@/screens/routes';
import { canManageOnlineOrdering, isAdminUser, isRestaurantOwner } from '@/server/session/roles';
import type { AuthUser } from '@/server/session/user';
import { openLegalPage, openSystemSettings, shareStoreLink } from './settingsActions';

export interface SettingsEntry {
  title: string;
  subtitle?: string;
  icon: IconName;
  value?: string;
  danger?: boolean;
  /** The screen behind it. */
  opens?: AppRoute;
  /** What it does in place. */
  does?: () => Promise<void>;
  /** This one is a switch. */
  isStockDeduction?: boolean;
  /** Everybody without it. */
  isFor?: (user: AuthUser | null) => boolean;
  /** By what it is found besides its terms; by title and subtitle when missing. */
  foundBy?: 'title' | 'terms';
  terms: readonly string[];
}

export interface SettingsGroup {
  title: string;
  entries: readonly SettingsEntry[];
}

/** True when one of the texts holds the words that are searched. */
export function matchesSettingsQuery(query: string, ...terms: (string | null | undefined)[]): boolean {
  const words = query.trim().toLowerCase();
  return words === '' || terms.some((term) => (term ?? '').toLowerCase().includes(words));
}

function namesOf({ foundBy, title, subtitle }: SettingsEntry) {
  if (foundBy === 'terms') return [];
  return foundBy === 'title' ? [title] : [title, subtitle];
}

/** Each of the app's texts in both languages: people search in the one that their keyboard writes. */
export const inBothLanguages = (...keys: MessageKey[]): string[] =>
  keys.flatMap((key) => [translations.en[key], translations.hi[key]]);

/** Where the user's search leads him; groups without a row left out. */
export function findSettings(
  language: AppLanguage,
  now: Now,
  user: AuthUser | null,
  query: string,
): SettingsGroup[] {
  const inOther = settingsGroups(translations[language === 'en' ? 'hi' : 'en'], now);
  const isFound = (entry: SettingsEntry) => matchesSettingsQuery(query, ...namesOf(entry), ...entry.terms);
  return settingsGroups(translations[language], now)
    .map(({ title, entries }, group) => ({
      title,
      entries: entries.filter(
        (entry, row) =>
          (entry.isFor?.(user) ?? true) && (isFound(entry) || isFound(inOther[group]!.entries[row]!)),
      ),
    }))
    .filter(({ entries }) => entries.length > 0);
}

const usesInventory = (user: AuthUser | null) => isAdminUser(user) && isRawMaterialManagementEnabled(user);

interface Now {
  /** The running version, as users see it. */
  version: string;
  isCheckingForUpdate: boolean;
  updateApplication: () => Promise<void>;
}

/** All there is to set, in its order. */
const settingsGroups = (
  t: TranslationTable,
  { version, isCheckingForUpdate, updateApplication }: Now,
): SettingsGroup[] => [
  {
    title: 'QR & Online Ordering',
    entries: [
      {
        title: 'Online Orders',
        subtitle: 'Manage delivery, takeaway, QR & pre-orders',
        icon: 'bag-handle-outline',
        opens: 'OnlineOrdersDashboard',
        isFor: canManageOnlineOrdering,
        foundBy: 'title',
        terms: ['delivery', 'takeaway', 'QR', 'pre-order', 'online'],
      },
      {
        title: 'Delivery Settings',
        subtitle: 'Location, radius, fees, hours & online toggles',
        icon: 'bicycle-outline',
        opens: 'DeliverySettings',
        isFor: canManageOnlineOrdering,
        foundBy: 'title',
        terms: ['location', 'radius', 'fees', 'hours', 'online'],
      },
      {
        title: 'Global QR & settings',
        subtitle: 'Store QR, Counter QR, dine-in by name only, table QR PDF',
        icon: 'qr-code-outline',
        opens: 'OnlineOrdering',
        isFor: canManageOnlineOrdering,
        foundBy: 'terms',
        terms: ['Download QR codes', 'QR', 'table', 'store', 'PDF', 'printable'],
      },
      {
        title: 'Share order-from-home link',
        subtitle: 'WhatsApp, SMS — customers order via phone',
        icon: 'share-social-outline',
        does: shareStoreLink,
        isFor: canManageOnlineOrdering,
        foundBy: 'title',
        terms: ['WhatsApp', 'SMS', 'home', 'customer', 'order'],
      },
    ],
  },
  {
    title: 'Customers & team',
    entries: [
      {
        title: 'CRM',
        subtitle: 'Customers, repeat visits & revenue',
        icon: 'people-outline',
        opens: 'CrmDashboard',
        isFor: isAdminUser,
        foundBy: 'title',
        terms: ['Customers', 'repeat', 'revenue'],
      },
      {
        title: 'Crew Management',
        subtitle: 'Crew App users, printers & permissions',
        icon: 'id-card-outline',
        opens: 'CrewManagement',
        isFor: isRestaurantOwner,
        foundBy: 'title',
        terms: ['Staff', 'Crew', 'printers', 'permissions'],
      },
      {
        title: 'Reviews',
        subtitle: 'Customer feedback & reputation',
        icon: 'star-outline',
        opens: 'ReviewsManagement',
        isFor: isRestaurantOwner,
        foundBy: 'title',
        terms: ['feedback', 'reputation', 'customer'],
      },
    ],
  },
  {
    title: t.posAccount,
    entries: [
      {
        title: t.helpContact,
        subtitle: t.helpSubtitle,
        icon: 'help-circle-outline',
        opens: 'HelpContact',
        terms: ['help', 'contact', 'support'],
      },
      {
        title: t.privacyPolicy,
        subtitle: t.viewPrivacyOnline,
        icon: 'shield-outline',
        does: () => openLegalPage(LEGAL_URLS.privacy),
        terms: ['privacy'],
      },
      {
        title: t.termsOfServiceTitle,
        subtitle: t.viewTermsOnline,
        icon: 'document-text-outline',
        does: () => openLegalPage(LEGAL_URLS.terms),
        terms: ['terms'],
      },
      {
        title: t.printingBilling,
        subtitle: t.printingBillingSub,
        icon: 'print-outline',
        opens: 'BillingPrintingSettings',
        terms: ['printer', 'KOT', 'bill', 'print'],
      },
      {
        title: 'Notifications',
        subtitle: 'Restaurant mode, alert categories, voice, sound and vibration',
        icon: 'notifications-outline',
        opens: 'NotificationSettings',
        foundBy: 'title',
        terms: ['Restaurant mode', 'alert', 'voice', 'sound', 'vibration'],
      },
      {
        title: 'Security & App Lock',
        subtitle: 'Face ID / Touch ID, PIN and auto-lock timeout',
        icon: 'lock-closed-outline',
        opens: 'SecuritySettings',
        foundBy: 'title',
        terms: ['Face ID', 'Touch ID', 'PIN', 'auto-lock', 'biometric'],
      },
      {
        title: 'UPI & Store Location',
        subtitle: 'Set UPI ID, Google Maps location and QR/store-link payment options',
        icon: 'location-outline',
        opens: 'UpiLocationSettings',
        isFor: isRestaurantOwner,
        foundBy: 'title',
        terms: ['UPI', 'Google Maps', 'location', 'QR', 'payment'],
      },
      {
        title: t.stockDeductionTitle,
        subtitle: t.stockDeductionSub,
        icon: 'leaf-outline',
        isStockDeduction: true,
        terms: ['stock', 'ingredient', 'inventory'],
      },
      {
        title: t.profile,
        subtitle: t.profileSub,
        icon: 'person-outline',
        opens: 'Profile',
        terms: [],
      },
      {
        title: t.pendingSyncTitle,
        subtitle: t.pendingSyncSettingsSub,
        icon: 'cloud-upload-outline',
        opens: 'PendingSync',
        terms: ['sync', 'offline', 'queue'],
      },
      {
        title: t.deviceQueue,
        subtitle: t.deviceQueueSub,
        icon: 'pulse-outline',
        opens: 'Diagnostics',
        terms: ['diagnostics', 'queue'],
      },
    ],
  },
  {
    title: t.admin,
    entries: [
      {
        title: t.menuManage,
        subtitle: t.menuManageSub,
        icon: 'restaurant-outline',
        opens: 'MenuManage',
        isFor: isAdminUser,
        terms: ['menu'],
      },
      {
        title: t.inventoryHubTitle,
        subtitle: t.inventoryHubSub,
        icon: 'cube-outline',
        opens: 'InventoryHub',
        isFor: usesInventory,
        terms: ['inventory', 'stock'],
      },
      {
        title: t.navMenuRecipes,
        subtitle: t.recipeListSub,
        icon: 'book-outline',
        opens: 'MenuRecipeList',
        isFor: usesInventory,
        terms: ['recipe', 'menu'],
      },
    ],
  },
  {
    title: t.thisDevice,
    entries: [
      {
        title: t.systemSettings,
        subtitle: t.systemSettingsSub,
        icon: 'settings-outline',
        does: openSystemSettings,
        terms: ['system', 'device'],
      },
      {
        title: t.checkForUpdates,
        subtitle: isCheckingForUpdate ? t.checkingForUpdates : t.checkForUpdatesSub,
        icon: 'cloud-download-outline',
        value: isCheckingForUpdate ? '…' : undefined,
        does: isCheckingForUpdate ? undefined : updateApplication,
        isFor: () => !isPlayStoreDistribution(),
        terms: [t.checkingForUpdates, 'update', 'version'],
      },
      {
        title: t.appVersion,
        icon: 'information-circle-outline',
        value: version,
        terms: [version, 'version', 'build'],
      },
    ],
  },
  {
    title: t.session,
    entries: [
      {
        title: t.deleteAccountTitle,
        subtitle: t.deleteAccountSub,
        icon: 'trash-outline',
        danger: true,
        opens: 'DeleteAccount',
        terms: ['delete', 'account'],
      },
      {
        title: t.signOut,
        icon: 'log-out-outline',
        danger: true,
        does: () => signOut({ asks: true }),
        terms: [t.signOutTitle, 'logout', 'sign out'],
      },
    ],
  },
];
