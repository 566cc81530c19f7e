/*
 * Holds the green background and the bold inverse text for the WhatsApp action.
 */
import { StyleSheet } from 'react-native';
import { Colors, FontSize, FontWeight } from '@/theme';

export const inventoryActionStyles = StyleSheet.create({
  whatsApp: { backgroundColor: '#25D366' },
  whatsAppTxt: { fontSize: FontSize.base, fontWeight: FontWeight.bold, color: Colors.textInverse },
});
