import type { ReactNode } from 'react';
import { Text } from 'react-native';
import { ListCard } from '@/components/ListCard';
import { useInventoryUiStyles } from './useInventoryUiStyles';

interface Props {
  title: string;
  meta?: string;
  amount?: string;
  badge?: ReactNode;
  children?: ReactNode;
  /** Buttons. */
  footer?: ReactNode;
}

/** The card at the top of an order, a bill or an ingredient. */
export function InventoryHeroCard({ amount, children, ...card }: Props) {
  const styles = useInventoryUiStyles();
  return (
    <ListCard {...card}>
      {amount ? <Text style={styles.heroAmount}>{amount}</Text> : null}
      {children}
    </ListCard>
  );
}
