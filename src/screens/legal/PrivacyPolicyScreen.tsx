/*
 * Fills the shared legal page with the privacy texts of the current language. The "collect"
 * section has `bullets: true` where the others have a `body`: its intro and points are handed over
 * separately, as `bulletIntro` and `bulletPoints`, so changing that section means changing those
 * two props as well.
 */
import { useTranslation } from '@/i18n';
import { LegalDocumentScreen, pointsOf } from './LegalDocumentScreen';

export function PrivacyPolicyScreen() {
  const { t } = useTranslation();
  return (
    <LegalDocumentScreen
      title={t.privacyPolicy}
      heroIcon="shield-checkmark"
      heroLine={t.privacyHeroLine}
      updatedLabel={t.privacyUpdatedLabel}
      continueLabel={t.privacyContinue}
      bulletIntro={t.privacyCollectIntro}
      bulletPoints={pointsOf(t.privacyCollectPoints)}
      sections={[
        { title: t.privacySectionOverviewTitle, body: t.privacySectionOverviewBody },
        { title: t.privacySectionCollectTitle, bullets: true },
        { title: t.privacySectionUseTitle, body: t.privacySectionUseBody },
        { title: t.privacySectionShareTitle, body: t.privacySectionShareBody },
        { title: t.privacySectionRetainTitle, body: t.privacySectionRetainBody },
        { title: t.privacySectionContactTitle, body: t.privacySectionContactBody },
      ]}
    />
  );
}
