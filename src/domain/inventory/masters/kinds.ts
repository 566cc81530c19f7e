import type { MessageKey } from '@/i18n';

type MasterIcon =
  | 'folder-outline'
  | 'scale-outline'
  | 'receipt-outline'
  | 'home-outline'
  | 'pricetag-outline'
  | 'trash-outline'
  | 'calendar-outline';

export interface InventoryMasterField {
  /** The record's member that it edits. */
  key: string;
  labelKey: MessageKey;
  type: 'text' | 'number' | 'select' | 'boolean';
  required?: boolean;
  keyboard?: 'decimal-pad' | 'number-pad';
  /** Of a "select". The labels are the same in every language. */
  options?: readonly { value: string; label: string }[];
}

/** A kind of record that the restaurant keeps beside its ingredients. Lists, forms and requests are made from it. */
export interface InventoryMasterConfig {
  /** Its name in paths, routes and counts. */
  type: string;
  titleKey: MessageKey;
  subtitleKey: MessageKey;
  icon: MasterIcon;
  fields: readonly InventoryMasterField[];
}

const NAME: InventoryMasterField = {
  key: 'name',
  labelKey: 'mastersFieldName',
  type: 'text',
  required: true,
};
const CODE: InventoryMasterField = { key: 'code', labelKey: 'mastersFieldCode', type: 'text' };
const DESCRIPTION: InventoryMasterField = {
  key: 'description',
  labelKey: 'mastersFieldDescription',
  type: 'text',
};

const amount = (key: string, labelKey: MessageKey): InventoryMasterField => ({
  key,
  labelKey,
  type: 'number',
  keyboard: 'decimal-pad',
});

export const INVENTORY_MASTER_CONFIGS: readonly InventoryMasterConfig[] = [
  {
    type: 'categories',
    titleKey: 'mastersCategoryTitle',
    subtitleKey: 'mastersCategorySub',
    icon: 'folder-outline',
    fields: [
      NAME,
      CODE,
      amount('defaultGstPct', 'mastersFieldDefaultGst'),
      amount('defaultReorderLevel', 'mastersFieldReorder'),
      DESCRIPTION,
    ],
  },
  {
    type: 'units',
    titleKey: 'mastersUnitTitle',
    subtitleKey: 'mastersUnitSub',
    icon: 'scale-outline',
    fields: [
      NAME,
      { ...CODE, required: true },
      {
        key: 'unitType',
        labelKey: 'mastersFieldUnitType',
        type: 'select',
        options: [
          { value: 'weight', label: 'Weight' },
          { value: 'volume', label: 'Volume' },
          { value: 'count', label: 'Count' },
        ],
      },
      amount('conversionRatio', 'mastersFieldConversion'),
      { key: 'allowDecimals', labelKey: 'mastersFieldAllowDecimals', type: 'boolean' },
    ],
  },
  {
    type: 'tax-groups',
    titleKey: 'mastersTaxTitle',
    subtitleKey: 'mastersTaxSub',
    icon: 'receipt-outline',
    fields: [
      NAME,
      { ...amount('taxPercent', 'mastersFieldTaxPercent'), required: true },
      amount('cgstPercent', 'mastersFieldCgst'),
      amount('sgstPercent', 'mastersFieldSgst'),
      amount('igstPercent', 'mastersFieldIgst'),
    ],
  },
  {
    type: 'storage-locations',
    titleKey: 'mastersStorageTitle',
    subtitleKey: 'mastersStorageSub',
    icon: 'home-outline',
    fields: [
      NAME,
      CODE,
      {
        key: 'locationType',
        labelKey: 'mastersFieldLocationType',
        type: 'select',
        options: [
          { value: 'kitchen', label: 'Main Kitchen' },
          { value: 'cold_storage', label: 'Cold Storage' },
          { value: 'freezer', label: 'Deep Freezer' },
          { value: 'dry_storage', label: 'Dry Storage' },
          { value: 'bar', label: 'Bar Storage' },
          { value: 'other', label: 'Other' },
        ],
      },
      DESCRIPTION,
    ],
  },
  {
    type: 'brands',
    titleKey: 'mastersBrandTitle',
    subtitleKey: 'mastersBrandSub',
    icon: 'pricetag-outline',
    fields: [NAME, CODE, DESCRIPTION],
  },
  {
    type: 'waste-reasons',
    titleKey: 'mastersWasteTitle',
    subtitleKey: 'mastersWasteSub',
    icon: 'trash-outline',
    fields: [NAME, CODE, DESCRIPTION],
  },
  {
    type: 'purchase-terms',
    titleKey: 'mastersTermsTitle',
    subtitleKey: 'mastersTermsSub',
    icon: 'calendar-outline',
    fields: [
      NAME,
      {
        key: 'days',
        labelKey: 'mastersFieldDays',
        type: 'number',
        required: true,
        keyboard: 'number-pad',
      },
      DESCRIPTION,
    ],
  },
];

export const getMasterConfig = (type: string): InventoryMasterConfig | undefined =>
  INVENTORY_MASTER_CONFIGS.find((kind) => kind.type === type);
