/*
 * Draws one support department as a card with its number and a button for each way it can be
 * reached. Number and ways come from the department's data, while texts, icon and colour are
 * looked up here by its id.
 */
import { Button } from '@/components/Button';
import type { IconName } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import type { SupportDepartment } from '@/domain/support/contacts';
import { type TranslationTable, useTranslation } from '@/i18n';
import { Colors } from '@/theme';
import { callSupport, writeToSupport } from './contactSupport';

/**
 * A key into the translations and not the text itself, so a misspelled key fails the type check.
 */
type Text = keyof TranslationTable;

/**
 * The Record over all ids makes the compiler ask for an entry when a department is added. Keys are
 * stored because the table is built once, before a language is known; the card translates them
 * when it renders.
 */
const FACES: Record<SupportDepartment['id'], { title: Text; subtitle: Text; icon: IconName; tint: string }> =
  {
    technical: {
      title: 'helpDeptTechnical',
      subtitle: 'helpDeptTechnicalSub',
      icon: 'construct-outline',
      tint: Colors.primary,
    },
    sales: {
      title: 'helpDeptSales',
      subtitle: 'helpDeptSalesSub',
      icon: 'rocket-outline',
      tint: Colors.success,
    },
    billing: {
      title: 'helpDeptBilling',
      subtitle: 'helpDeptBillingSub',
      icon: 'card-outline',
      tint: Colors.warning,
    },
    account: {
      title: 'helpDeptAccount',
      subtitle: 'helpDeptAccountSub',
      icon: 'person-outline',
      tint: Colors.info,
    },
  };

export function SupportDepartmentCard({ department }: { department: SupportDepartment }) {
  const { t } = useTranslation();
  const { id, e164, display, call, whatsapp } = department;
  const face = FACES[id];
  // Used twice: as the card's heading and as the topic that a chat from this card opens with.
  const title = t[face.title];
  return (
    <ListCard
      icon={face.icon}
      iconColor={face.tint}
      title={title}
      meta={`${t[face.subtitle]}\n${display}`}
      footer={
        <>
          {call && (
            <Button
              size="sm"
              variant="secondary"
              label={t.helpActionCall}
              onPress={() => void callSupport(e164)}
            />
          )}
          {whatsapp && (
            <Button
              size="sm"
              variant="secondary"
              label={t.helpActionWhatsApp}
              onPress={() => void writeToSupport(e164, title)}
            />
          )}
        </>
      }
    />
  );
}
