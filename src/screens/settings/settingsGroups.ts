/*
 * Holds the rows of the settings list as data and turns them into what one user sees.
 * `findSettings` walks `GROUPS`, drops rows that the user may not see or that the query doesn't
 * fit, and then resolves the texts in the chosen language. Texts are functions of the text table
 * and of `Now`, so the same row can be searched in both languages and shown in one. The result is
 * a snapshot: when the language, user, query or update state changes, it has to be computed again.
 */
import type { IconName } from '@/components/Icon';
import { isPlayStoreDistribution, LEGAL_URLS } from '@/domain/support/contacts';
import { signOut } from '@/domain/sync/signOut';
import { type AppLanguage, type MessageKey, type TranslationTable, translations } from '@/i18n';
import { always } from '@/screens/areaRoutes';
import { type HeaderRoute, mayOpen } from '@/screens/screens';
import { canManageOnlineOrdering, isRestaurantOwner } from '@/server/session/roles';
import type { AuthUser } from '@/server/session/user';
import { openLegalPage, openSystemSettings, shareStoreLink } from './settingsActions';

/**
 * A function rather than a string, because the table is chosen per call, and a text such as the
 * version isn't known when `GROUPS` is built.
 */
type Text = (t: TranslationTable, now: Now) => string;

interface Now {
  /** The installed version, in the form that users see. */
  version: string;
  isCheckingForUpdate: boolean;
  updateApplication: () => Promise<void>;
}

/**
 * A row as it is declared, before language and user are known. It may have a screen, an action,
 * the switch flag or, like the app version, none of them.
 */
interface Entry {
  title: Text;
  subtitle?: Text;
  icon: IconName;
  value?: Text;
  danger?: boolean;
  /** The screen that the row opens. Users who may not open it don't see the row. */
  opens?: HeaderRoute;
  /** For a row without a screen: what a tap on it does. */
  does?: (now: Now) => Promise<void>;
  /** True for the row that is a switch. */
  isStockDeduction?: boolean;
  /** For a row that is hidden even from some users who may open its screen. */
  isFor?: (user: AuthUser | null) => boolean;
  /** What the search looks at besides `terms`: the title, nothing ("terms"), or by default title and subtitle. */
  foundBy?: 'title' | 'terms';
  /**
   * Search words that aren't passed on to the screen. A plain string is matched as it stands in
   * both languages; a function gives one text per language.
   */
  terms: readonly (string | Text)[];
}

/** A row as the screen draws it, in the user's language. */
export interface SettingsEntry extends Pick<Entry, 'icon' | 'danger' | 'opens' | 'isStockDeduction'> {
  title: string;
  subtitle?: string;
  value?: string;
  /**
   * Already bound to the `now` of the call that made the row, so the screen calls it without
   * arguments.
   */
  does?: () => Promise<void>;
}

export interface SettingsGroup {
  title: string;
  entries: readonly SettingsEntry[];
}

/**
 * The query is trimmed and matched as one phrase, without regard to case, anywhere inside a term:
 * ' QR ' finds 'table QR PDF', but 'table pdf' doesn't. An empty query fits everything, while a
 * null term counts as an empty text, which no other query fits.
 */
export function matchesSettingsQuery(query: string, ...terms: (string | null | undefined)[]): boolean {
  const words = query.trim().toLowerCase();
  return words === '' || terms.some((term) => (term ?? '').toLowerCase().includes(words));
}

/** All texts by which the search finds an entry, in one language. */
function termsOf({ foundBy, title, subtitle, terms }: Entry, t: TranslationTable, now: Now): string[] {
  // A missing subtitle stays in the list as undefined and becomes an empty text below, which no
  // typed query can match. With 'terms' even the title is left out: 'global' doesn't find 'Global
  // QR & settings'.
  const names = foundBy === 'terms' ? [] : foundBy === 'title' ? [title] : [title, subtitle];
  return [...names, ...terms].map((term) => (typeof term === 'string' ? term : (term?.(t, now) ?? '')));
}

/** These texts in English and Hindi, because people search in the language of their keyboard. */
export const inBothLanguages = (...keys: MessageKey[]): string[] =>
  keys.flatMap((key) => [translations.en[key], translations.hi[key]]);

/** The rows that this user sees and that fit the search, in either language. Groups without a row are left out. */
export function findSettings(
  language: AppLanguage,
  now: Now,
  user: AuthUser | null,
  query: string,
): SettingsGroup[] {
  const t = translations[language];
  // Searches the texts of both tables, whichever is displayed, so a Hindi query finds its row in
  // an English list too. Group titles aren't searched.
  const isFound = (entry: Entry) =>
    matchesSettingsQuery(
      query,
      ...Object.values(translations).flatMap((table) => termsOf(entry, table, now)),
    );
  // Both conditions must hold. A row without `isFor` is judged by its screen alone, and one with
  // neither is for everybody, even when `user` is null.
  const isMeantFor = ({ isFor, opens }: Entry) => (isFor?.(user) ?? true) && (!opens || mayOpen(user, opens));
  // Rows are filtered first and empty groups dropped at the end, so no heading is returned without
  // rows. The order of `GROUPS` and of its rows is kept.
  return GROUPS.map(({ title, entries }) => ({
    title: title(t, now),
    entries: entries
      .filter((entry) => isMeantFor(entry) && isFound(entry))
      .map(({ title: name, subtitle, value, does, icon, danger, opens, isStockDeduction }) => ({
        ...{ icon, danger, opens, isStockDeduction },
        title: name(t, now),
        subtitle: subtitle?.(t, now),
        value: value?.(t, now),
        does: does && (() => does(now)),
      })),
  })).filter(({ entries }) => entries.length > 0);
}

/**
 * `findSettings` stands above this constant, which works because it reads `GROUPS` when called,
 * after the module has loaded. Texts made with `always` are the same in both languages; the others
 * come from the table.
 */
const GROUPS: readonly { title: Text; entries: readonly Entry[] }[] = [
  {
    title: always('QR & Online Ordering'),
    entries: [
      {
        title: always('Online Orders'),
        subtitle: always('Manage delivery, takeaway, QR & pre-orders'),
        icon: 'bag-handle-outline',
        opens: 'OnlineOrdersDashboard',
        isFor: canManageOnlineOrdering,
        foundBy: 'title',
        terms: ['delivery', 'takeaway', 'QR', 'pre-order', 'online'],
      },
      {
        title: always('Delivery Settings'),
        subtitle: always('Location, radius, fees, hours & online toggles'),
        icon: 'bicycle-outline',
        opens: 'DeliverySettings',
        foundBy: 'title',
        terms: ['location', 'radius', 'fees', 'hours', 'online'],
      },
      {
        title: always('Global QR & settings'),
        subtitle: always('Store QR, Counter QR, dine-in by name only, table QR PDF'),
        icon: 'qr-code-outline',
        opens: 'OnlineOrdering',
        isFor: canManageOnlineOrdering,
        foundBy: 'terms',
        terms: ['Download QR codes', 'QR', 'table', 'store', 'PDF', 'printable'],
      },
      {
        title: always('Share order-from-home link'),
        subtitle: always('WhatsApp, SMS — customers order via phone'),
        icon: 'share-social-outline',
        does: shareStoreLink,
        isFor: canManageOnlineOrdering,
        foundBy: 'title',
        terms: ['WhatsApp', 'SMS', 'home', 'customer', 'order'],
      },
    ],
  },
  {
    title: always('Customers & team'),
    entries: [
      {
        title: always('CRM'),
        subtitle: always('Customers, repeat visits & revenue'),
        icon: 'people-outline',
        opens: 'CrmDashboard',
        foundBy: 'title',
        terms: ['Customers', 'repeat', 'revenue'],
      },
      {
        title: always('Crew Management'),
        subtitle: always('Crew App users, printers & permissions'),
        icon: 'id-card-outline',
        opens: 'CrewManagement',
        foundBy: 'title',
        terms: ['Staff', 'Crew', 'printers', 'permissions'],
      },
      {
        title: always('Reviews'),
        subtitle: always('Customer feedback & reputation'),
        icon: 'star-outline',
        opens: 'ReviewsManagement',
        isFor: isRestaurantOwner,
        foundBy: 'title',
        terms: ['feedback', 'reputation', 'customer'],
      },
    ],
  },
  {
    title: (t) => t.posAccount,
    entries: [
      {
        title: (t) => t.helpContact,
        subtitle: (t) => t.helpSubtitle,
        icon: 'help-circle-outline',
        opens: 'HelpContact',
        terms: ['help', 'contact', 'support'],
      },
      {
        title: (t) => t.privacyPolicy,
        subtitle: (t) => t.viewPrivacyOnline,
        icon: 'shield-outline',
        // Wrapped, because `does` is called with `now`, which would otherwise arrive as the
        // address to open.
        does: () => openLegalPage(LEGAL_URLS.privacy),
        terms: ['privacy'],
      },
      {
        title: (t) => t.termsOfServiceTitle,
        subtitle: (t) => t.viewTermsOnline,
        icon: 'document-text-outline',
        does: () => openLegalPage(LEGAL_URLS.terms),
        terms: ['terms'],
      },
      {
        title: (t) => t.printingBilling,
        subtitle: (t) => t.printingBillingSub,
        icon: 'print-outline',
        opens: 'BillingPrintingSettings',
        terms: ['printer', 'KOT', 'bill', 'print'],
      },
      {
        title: always('Notifications'),
        subtitle: always('Restaurant mode, alert categories, voice, sound and vibration'),
        icon: 'notifications-outline',
        opens: 'NotificationSettings',
        foundBy: 'title',
        terms: ['Restaurant mode', 'alert', 'voice', 'sound', 'vibration'],
      },
      {
        title: always('Security & App Lock'),
        subtitle: always('Face ID / Touch ID, PIN and auto-lock timeout'),
        icon: 'lock-closed-outline',
        opens: 'SecuritySettings',
        foundBy: 'title',
        terms: ['Face ID', 'Touch ID', 'PIN', 'auto-lock', 'biometric'],
      },
      {
        title: always('UPI & Store Location'),
        subtitle: always('Set UPI ID, Google Maps location and QR/store-link payment options'),
        icon: 'location-outline',
        opens: 'UpiLocationSettings',
        foundBy: 'title',
        terms: ['UPI', 'Google Maps', 'location', 'QR', 'payment'],
      },
      {
        // Has neither `opens` nor `does`: `isStockDeduction` is what tells the screen that this
        // row is a switch.
        title: (t) => t.stockDeductionTitle,
        subtitle: (t) => t.stockDeductionSub,
        icon: 'leaf-outline',
        isStockDeduction: true,
        terms: ['stock', 'ingredient', 'inventory'],
      },
      {
        title: (t) => t.profile,
        subtitle: (t) => t.profileSub,
        icon: 'person-outline',
        opens: 'Profile',
        terms: [],
      },
      {
        title: (t) => t.pendingSyncTitle,
        subtitle: (t) => t.pendingSyncSettingsSub,
        icon: 'cloud-upload-outline',
        opens: 'PendingSync',
        terms: ['sync', 'offline', 'queue'],
      },
      {
        title: (t) => t.deviceQueue,
        subtitle: (t) => t.deviceQueueSub,
        icon: 'pulse-outline',
        opens: 'Diagnostics',
        terms: ['diagnostics', 'queue'],
      },
    ],
  },
  {
    title: (t) => t.admin,
    entries: [
      {
        title: (t) => t.menuManage,
        subtitle: (t) => t.menuManageSub,
        icon: 'restaurant-outline',
        opens: 'MenuManage',
        terms: ['menu'],
      },
      {
        // No `isFor` here: whether a user sees this row depends on `mayOpen` for its screen, which
        // turns a cashier away, for example.
        title: (t) => t.inventoryHubTitle,
        subtitle: (t) => t.inventoryHubSub,
        icon: 'cube-outline',
        opens: 'InventoryHub',
        terms: ['inventory', 'stock'],
      },
      {
        title: (t) => t.navMenuRecipes,
        subtitle: (t) => t.recipeListSub,
        icon: 'book-outline',
        opens: 'MenuRecipeList',
        terms: ['recipe', 'menu'],
      },
    ],
  },
  {
    title: (t) => t.thisDevice,
    entries: [
      {
        title: (t) => t.systemSettings,
        subtitle: (t) => t.systemSettingsSub,
        icon: 'settings-outline',
        does: openSystemSettings,
        terms: ['system', 'device'],
      },
      {
        title: (t) => t.checkForUpdates,
        // The search sees the subtitle of the moment. The terms add the checking text, so that
        // this wording finds the row while no check runs too.
        subtitle: (t, now) => (now.isCheckingForUpdate ? t.checkingForUpdates : t.checkForUpdatesSub),
        icon: 'cloud-download-outline',
        value: (_, now) => (now.isCheckingForUpdate ? '…' : ''),
        does: (now) => now.updateApplication(),
        // Hidden in installs from the Play Store. Asked at every call and not once at load, so the
        // row follows the channel in force at that moment.
        isFor: () => !isPlayStoreDistribution(),
        terms: [(t) => t.checkingForUpdates, 'update', 'version'],
      },
      {
        // Display only: it has no screen, action or switch. The number itself is a search term, so
        // typing '2.3.116' finds the row when that is part of the installed version.
        title: (t) => t.appVersion,
        icon: 'information-circle-outline',
        value: (_, now) => now.version,
        terms: [(_, now) => now.version, 'version', 'build'],
      },
    ],
  },
  {
    title: (t) => t.session,
    entries: [
      {
        title: (t) => t.deleteAccountTitle,
        subtitle: (t) => t.deleteAccountSub,
        icon: 'trash-outline',
        danger: true,
        opens: 'DeleteAccount',
        terms: ['delete', 'account'],
      },
      {
        title: (t) => t.signOut,
        icon: 'log-out-outline',
        danger: true,
        // Wrapped for the same reason as the legal pages: `signOut` takes options, and must get
        // these rather than `now`.
        does: () => signOut({ asks: true }),
        terms: [(t) => t.signOutTitle, 'logout', 'sign out'],
      },
    ],
  },
];
