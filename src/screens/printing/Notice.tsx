import { StyleSheet, Text, View } from 'react-native';
import { Icon, type IconName } from '@/components/Icon';
import { BorderRadius, Colors, FontWeight, IconSize, Space, Type } from '@/theme';

interface Props {
  icon: IconName;
  tone: 'success' | 'warning' | 'info' | 'neutral';
  text: string;
}

export function Notice({ icon, tone, text }: Props) {
  const { bg, text: ink } = Colors.badge[tone];
  return (
    <View style={[styles.notice, { backgroundColor: bg }]}>
      <Icon name={icon} size={IconSize.sm} color={ink} />
      <Text style={[styles.text, { color: ink }]}>{text}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  notice: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: Space[3],
    padding: Space[3],
    borderRadius: BorderRadius.md,
  },
  text: { ...Type.label, flex: 1, fontWeight: FontWeight.regular },
});
