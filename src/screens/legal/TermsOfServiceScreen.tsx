/*
 * Fills the same legal page with the terms of service. Here the third section, on use, is the one
 * with bullets in place of a body. The continue label is the text of the privacy page, so a new
 * wording there changes both screens.
 */
import { useTranslation } from '@/i18n';
import { LegalDocumentScreen, pointsOf } from './LegalDocumentScreen';

export function TermsOfServiceScreen() {
  const { t } = useTranslation();
  return (
    <LegalDocumentScreen
      title={t.termsOfServiceTitle}
      heroIcon="document-text-outline"
      heroLine={t.termsHeroLine}
      updatedLabel={t.termsUpdatedLabel}
      continueLabel={t.privacyContinue}
      bulletIntro={t.termsUseIntro}
      bulletPoints={pointsOf(t.termsUsePoints)}
      sections={[
        { title: t.termsSectionOverviewTitle, body: t.termsSectionOverviewBody },
        { title: t.termsSectionAccountTitle, body: t.termsSectionAccountBody },
        { title: t.termsSectionUseTitle, bullets: true },
        { title: t.termsSectionServiceTitle, body: t.termsSectionServiceBody },
        { title: t.termsSectionContactTitle, body: t.termsSectionContactBody },
      ]}
    />
  );
}
