import { View } from 'react-native';
import type { IconName } from '@/components/Icon';
import { OptionRow } from '@/components/OptionRow';
import type { PreOrderFulfillmentType } from '@/domain/cart/types';
import { PREORDER_FULFILLMENT_OPTIONS } from '@/domain/preorders/fulfillment';
import { Space } from '@/theme';

interface Props {
  type: PreOrderFulfillmentType;
  onChange: (type: PreOrderFulfillmentType) => void;
}

export function TypeStep({ type, onChange }: Props) {
  return (
    <View role="radiogroup" style={{ gap: Space[2.5] }}>
      {PREORDER_FULFILLMENT_OPTIONS.map(({ key, label, desc, icon }) => (
        <OptionRow
          key={key}
          label={label}
          description={desc}
          icon={icon as IconName}
          selected={key === type}
          onPress={() => onChange(key)}
        />
      ))}
    </View>
  );
}
