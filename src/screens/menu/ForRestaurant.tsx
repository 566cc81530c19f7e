import type { ReactNode } from 'react';
import { StyleSheet, Text } from 'react-native';
import { useTranslation } from '@/i18n';
import { useAuthStore } from '@/server/session/authStore';
import { getRestaurantId } from '@/server/session/authUser';
import { Colors, Space, Type } from '@/theme';

/** Shows its content only for an account that belongs to a restaurant: others have no menu. */
export function ForRestaurant({ children }: { children: (restaurantId: string) => ReactNode }) {
  const { t } = useTranslation();
  const restaurantId = useAuthStore(({ user }) => getRestaurantId(user));
  return restaurantId ? children(restaurantId) : <Text style={styles.text}>{t.noRestaurantAccount}</Text>;
}

const styles = StyleSheet.create({
  text: { ...Type.body, padding: Space[6], textAlign: 'center', color: Colors.textSecondary },
});
