/**
 * English texts of the privacy policy and the terms of service. Most sections pair a title with a
 * body. "Information we process" and "Acceptable use" have an intro and a list of points instead,
 * held in one string: a line break starts the next point, so a break put in for layout would add a
 * point. The "Last updated" labels are plain text and don't follow the content. Both documents
 * promise a new date with a new version, so a change of wording needs its label changed by hand.
 * Some texts also name Settings and Help & Contact, and must follow if those are renamed.
 */
export const legalEn = {
  privacyPolicy: 'Privacy policy',
  privacyHeroLine: 'How TAVOLEX POS processes information for your restaurant.',
  privacyUpdatedLabel: 'Last updated: 1 July 2026',
  privacySectionOverviewTitle: 'Overview',
  privacySectionOverviewBody:
    'TAVOLEX POS is a service for taking orders, printing kitchen tickets and bills, and collecting payments in a restaurant. This policy explains what information the app processes and why.',
  privacySectionCollectTitle: 'Information we process',
  privacySectionUseTitle: 'How we use information',
  privacySectionUseBody:
    'We use this information to provide and secure the service, to support you, and to keep the app reliable. We do not sell your personal information.',
  privacySectionShareTitle: 'Sharing',
  privacySectionShareBody:
    'We share information only with providers that help us run the service, such as hosting, notifications, and payments. We may also have to disclose information when the law requires it.',
  privacySectionRetainTitle: 'Security & retention',
  privacySectionRetainBody:
    'We take measures to protect your information from misuse. Records are kept as long as the service needs them or the law requires it. You can delete your account in Settings or on our website.',
  privacySectionContactTitle: 'Contact & changes',
  privacySectionContactBody:
    'If you have a question, write to us through Help & Contact. When this policy changes, the new version appears here with a new date.',
  termsOfServiceTitle: 'Terms of service',
  termsHeroLine: 'Rules for using TAVOLEX POS for billing, orders, and daily operations.',
  termsUpdatedLabel: 'Last updated: 8 May 2026',
  termsSectionOverviewTitle: 'Overview',
  termsSectionOverviewBody:
    'By signing in to, registering for, or using TAVOLEX POS, you accept these terms. If you do not accept them, please do not use the app.',
  termsSectionAccountTitle: 'Your account',
  termsSectionAccountBody:
    'Give correct details about yourself and your restaurant, and keep your password safe. Only staff whom you have authorized may use the account.',
  termsSectionUseTitle: 'Acceptable use',
  termsUseIntro: 'You agree to:',
  // Each line becomes a point of a list.
  termsUsePoints:
    'Use the service only for lawful purposes.\nKeep your password and sign-in details confidential.\nNot disrupt, scrape, or reverse engineer the service.\nFollow the tax, billing, and food-service rules that apply to you.',
  termsSectionServiceTitle: 'Service & subscriptions',
  termsSectionServiceBody:
    'The service is provided as available; it may change, and it may pause for maintenance. Some features need a paid plan. Your restaurant’s data remains yours.',
  termsSectionContactTitle: 'Contact & changes',
  termsSectionContactBody:
    'If you have a question, open Help & Contact in Settings. We may change these terms; the new version appears here with a new date.',
  privacyContinue: 'Continue',
  privacyCollectIntro: 'We process:',
  // Each line becomes a point of a list.
  privacyCollectPoints:
    'Account details, such as name, phone, email, and restaurant profile.\nPOS data, such as menu, orders, bills, payments, and customer details.\nDevice identifiers that connect this device with your account.\nData for the outside services we use, such as notifications, maps, and crash reports.',
};
