import { whatsappChatLink } from '@/domain/support/whatsApp';
import { links } from '@/platform/links';
import { navigateIfReady } from '@/screens/navigationRef';
import type { AppRoute } from '@/screens/routes';

const tabs: Record<string, string> = {
  Billing: 'Billing',
  Orders: 'Orders',
  Reports: 'Reports',
  Settings: 'Settings',
  Messages: 'Orders',
};

/** The only screens that an announcement can open, by the names that its writers use. */
const screens: Record<string, AppRoute> = {
  Profile: 'Profile',
  BillingPrintingSettings: 'BillingPrintingSettings',
  printer: 'BillingPrintingSettings',
  printing: 'BillingPrintingSettings',
  Printing: 'BillingPrintingSettings',
  MenuManage: 'MenuManage',
  HelpContact: 'HelpContact',
  PrivacyPolicy: 'PrivacyPolicy',
  TermsOfService: 'TermsOfService',
  terms: 'TermsOfService',
  Diagnostics: 'Diagnostics',
  Main: 'Main',
  EditItem: 'EditItem',
};

/** Does what an announcement's button promises. What is unknown, empty or can't be opened does nothing. */
export function handleAnnouncementCta(type?: string, value?: string): void {
  const target = String(value ?? '').trim();
  if (!target) return;
  const kind = String(type ?? '').toLowerCase();
  if (kind === 'url') openLink(target);
  if (kind === 'whatsapp') openLink(target.startsWith('http') ? target : whatsappChatLink(target));
  if (kind === 'screen') openScreen(target);
}

function openScreen(name: string): void {
  if (Object.hasOwn(tabs, name)) navigateIfReady('Main', { screen: tabs[name] });
  else if (Object.hasOwn(screens, name)) navigateIfReady(screens[name]!);
}

function openLink(url: string): void {
  void links.open(url).catch(() => undefined);
}
