/*
 * Draws the top of an ingredient's page: a card with its stock and minimum, buttons to add or
 * reduce, a few facts and the heading for the movements below. Adjusting is merely reported
 * through onAdjust, and the parent opens the sheet for it. Editing and deleting are handled here,
 * by Actions in the card's footer, which asks before it deletes and passes onDeleted on to the
 * write.
 */
import { useNavigation } from '@react-navigation/native';
import { StyleSheet, Text } from 'react-native';
import { Button } from '@/components/Button';
import { FieldRow } from '@/components/FieldRow';
import { Pill } from '@/components/Pill';
import { Row } from '@/components/Row';
import { RowGroup } from '@/components/RowGroup';
import { SectionTitle } from '@/components/SectionTitle';
import { useWrite } from '@/components/useWrite';
import { deleteMaterial } from '@/domain/inventory/changes';
import { exactStockAmount } from '@/domain/inventory/quantities';
import {
  isMaterialLowStock,
  materialAccuracyLabel,
  materialCategoryLabel,
  materialDisplayName,
} from '@/domain/inventory/stockRules';
import type { RawMaterial, StockAdjustRequest } from '@/domain/inventory/types';
import { formatMsg, useTranslation } from '@/i18n';
import { userConfirms } from '@/platform/userConfirms';
import { Colors, Type } from '@/theme';
import { InventoryHeroCard } from '../kit/InventoryHeroCard';
import { StockProgressBar } from '../kit/StockProgressBar';

interface Props {
  material: RawMaterial;
  onAdjust: (type: StockAdjustRequest['type']) => void;
  onDeleted?: () => void;
}

/**
 * The minimum line and its bar appear for a minThreshold above 0, so an ingredient without a
 * minimum shows just its amount. The low-stock pill doesn't depend on that check:
 * isMaterialLowStock decides it.
 */
export function MaterialHead({ material, onAdjust, onDeleted }: Props) {
  const { t } = useTranslation();
  // The default covers an undefined currentStock, which then shows as 0 in both the amount and the
  // bar.
  const { category, unit, accuracyType, currentStock = 0, minThreshold } = material;
  const categoryLabel = materialCategoryLabel(category);
  const accuracy = `${materialAccuracyLabel(accuracyType)} accuracy`;
  return (
    <>
      <InventoryHeroCard
        title={materialDisplayName(material)}
        badge={isMaterialLowStock(material) && <Pill label={t.inventoryStockLow} look={LOW} />}
        meta={[categoryLabel, unit, accuracy].filter(Boolean).join(' · ')}
        amount={exactStockAmount(currentStock, unit)}
        footer={<Actions material={material} onDeleted={onDeleted} />}
      >
        {minThreshold > 0 && (
          <>
            <Text style={styles.minimum}>
              {formatMsg(t.inventoryMinThreshold, { amount: exactStockAmount(minThreshold, unit) })}
            </Text>
            <StockProgressBar current={currentStock} min={minThreshold} />
          </>
        )}
      </InventoryHeroCard>
      <FieldRow>
        <Button label={`+ ${t.inventoryAddStock}`} onPress={() => onAdjust('add')} />
        <Button
          label={`− ${t.inventoryReduceStock}`}
          variant="secondary"
          onPress={() => onAdjust('reduce')}
        />
      </FieldRow>
      <RowGroup>
        <Row label={t.inventoryFieldCategory} value={categoryLabel} />
        <Row label={t.inventoryFieldAutoBlock} value={material.allowAutoBlock ? 'Yes' : 'No'} />
      </RowGroup>
      <SectionTitle>{t.inventorySubTabTransactions}</SectionTitle>
    </>
  );
}

/**
 * Has its own useWrite, so busy stands for the deletion alone: meanwhile Edit is disabled and
 * Delete shows as loading.
 */
function Actions({ material, onDeleted }: Omit<Props, 'onAdjust'>) {
  const { t } = useTranslation();
  const navigation = useNavigation();
  const { busy, write } = useWrite();
  const remove = async () => {
    const question = formatMsg(t.inventoryDeleteConfirm, { name: materialDisplayName(material) });
    const answers = { cancel: t.close, destructive: t.delete };
    // Closing or cancelling the question ends here, before anything is sent.
    if (!(await userConfirms(t.inventoryDeleteTitle, question, answers))) return;
    // deleteMaterial gets the id, not the whole material. onDeleted may be missing; the detail
    // screen passes one that goes back, since its ingredient no longer exists.
    void write({
      body: material._id,
      send: deleteMaterial,
      title: t.inventoryDeleteTitle,
      failed: t.inventorySaveFailed,
      done: t.inventoryDeleted,
      onDone: onDeleted,
    });
  };
  return (
    <>
      <Button
        size="sm"
        variant="ghost"
        label={t.inventoryEditShort}
        disabled={busy}
        onPress={() => navigation.navigate('RawMaterialForm', { materialId: material._id })}
      />
      <Button size="sm" variant="destructive" label={t.delete} loading={busy} onPress={() => void remove()} />
    </>
  );
}

/**
 * Read when MaterialHead renders, by which time the module has loaded, so it can stand below its
 * use.
 */
const LOW = { bg: Colors.badge.warning.bg, fg: Colors.badge.warning.text };

const styles = StyleSheet.create({ minimum: { ...Type.label, color: Colors.textSecondary } });
