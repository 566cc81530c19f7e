/*
 * Ties the legal screens to their routes, with titles as functions of the texts, so that a title
 * can follow the language.
 */
import type { Routes } from '@/screens/areaRoutes';
import { PrivacyPolicyScreen } from './PrivacyPolicyScreen';
import { TermsOfServiceScreen } from './TermsOfServiceScreen';

/**
 * `undefined` means that the route takes no parameters.
 */
export type LegalRoutes = {
  PrivacyPolicy: undefined;
  TermsOfService: undefined;
};

export const legalRoutes: Routes<LegalRoutes> = {
  PrivacyPolicy: { title: (t) => t.privacyPolicy, screen: PrivacyPolicyScreen },
  TermsOfService: { title: (t) => t.termsOfServiceTitle, screen: TermsOfServiceScreen },
};
