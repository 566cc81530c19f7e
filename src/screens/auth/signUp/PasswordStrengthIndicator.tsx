/*
 * Rates a password by counting how many of the shared password rules it meets. That count picks
 * the word and colour from the list of levels and sets the width of the bar. The full form also
 * lists the rules, each tested again for its own mark. Nothing is kept between renders, so the
 * rating follows the password that is passed in.
 */
import { StyleSheet, Text, View } from 'react-native';
import { Icon } from '@/components/Icon';
import { AuthFont, AuthPremiumColors } from '@/screens/auth/kit/palette';
import { passwordRules } from '@/screens/auth/passwordPolicy';

const WEAK = { label: 'Weak', color: '#DC2626' };
const MEDIUM = { label: 'Medium', color: '#D97706' };
const STRONG = { label: 'Strong', color: '#16A34A' };
/**
 * Stands for no rule met, and also for a count beyond the end of the list of levels. Its empty
 * label drops the line of text in the compact form.
 */
const NO_LEVEL = { label: '', color: AuthPremiumColors.bodyMuted };

/** The place in the list is the number of rules that the password meets. */
const levels = [NO_LEVEL, WEAK, WEAK, MEDIUM, STRONG];

interface Props {
  password: string;
  visible?: boolean;
  /** Shows the bar and the level, without the rules. */
  compact?: boolean;
}

export function PasswordStrengthIndicator({ password, visible = true, compact = false }: Props) {
  // Nothing is drawn for an empty password, so "enter password" is read out only for typed text
  // that has no level.
  if (!visible || !password) return null;
  const met = passwordRules.filter(({ test }) => test(password)).length;
  const { label, color } = levels[met] ?? NO_LEVEL;
  // Both forms use this bar, at different places. With 3 of 4 rules met it is 75% wide; with none
  // met, Math.max still leaves 8%, so that a stub of colour remains visible.
  const bar = (
    <View style={styles.track}>
      <View
        style={[
          styles.fill,
          { width: `${Math.max(8, (met / passwordRules.length) * 100)}%`, backgroundColor: color },
        ]}
      />
    </View>
  );
  return (
    <View
      accessible
      accessibilityLabel={`Password strength: ${label || 'enter password'}`}
      style={styles.block}
    >
      {compact ? (
        <>
          {bar}
          {label ? <Text style={[styles.level, { color }]}>{label} password</Text> : null}
        </>
      ) : (
        <>
          <View style={styles.header}>
            <Text style={[styles.level, { color }]}>{label}</Text>
            <Text style={styles.count}>
              {met}/{passwordRules.length} requirements
            </Text>
          </View>
          {bar}
          <View style={styles.rules}>
            {passwordRules.map((rule) => (
              <Rule key={rule.label} label={rule.label} isMet={rule.test(password)} />
            ))}
          </View>
        </>
      )}
    </View>
  );
}

/**
 * The icon changes its shape as well as its colour, so a met rule can be told without seeing the
 * colours.
 */
function Rule({ label, isMet }: { label: string; isMet: boolean }) {
  return (
    <View style={styles.rule}>
      <Icon
        name={isMet ? 'checkmark-circle' : 'ellipse-outline'}
        size={16}
        color={isMet ? STRONG.color : AuthPremiumColors.placeholder}
      />
      <Text style={[styles.count, isMet && { color: '#15803D' }]}>{label}</Text>
    </View>
  );
}

const styles = StyleSheet.create({
  block: { gap: 6, marginBottom: 14 },
  header: { flexDirection: 'row', justifyContent: 'space-between' },
  track: { height: 3, borderRadius: 2, overflow: 'hidden', backgroundColor: AuthPremiumColors.hairline },
  fill: { height: 3, borderRadius: 2 },
  level: { fontFamily: AuthFont.medium, fontSize: 13 },
  count: { fontFamily: AuthFont.regular, fontSize: 13, color: AuthPremiumColors.bodyMuted },
  rules: { flexDirection: 'row', flexWrap: 'wrap', columnGap: 14, rowGap: 6 },
  rule: { flexDirection: 'row', alignItems: 'center', gap: 5 },
});
