/*
 * Offers a fixed set of tags as chips that staff switch on and off. Whether a chip is on is worked
 * out from the customer's `tags` and not kept in the chip, so it changes only when new tags arrive
 * as props.
 */
import { StyleSheet, View } from 'react-native';
import { Card } from '@/components/Card';
import { FilterChip } from '@/components/FilterChip';
import { useWrite } from '@/components/useWrite';
import { setCustomerTag } from '@/domain/customers/changes';
import { hasTag } from '@/domain/customers/tags';
import { Space } from '@/theme';

/**
 * Each string is both the label and the tag that is sent, so rewording one changes what gets
 * saved. A customer's other tags are not shown here.
 */
const QUICK_TAGS = ['VIP', 'Corporate', 'High Spender', 'Family', 'No onion', 'Less spicy'];

export const TagsCard = ({ id, tags }: { id: string; tags: string[] }) => (
  <Card title="Tags">
    <View role="group" aria-label="Tags" style={styles.chips}>
      {QUICK_TAGS.map((tag) => (
        <TagChip key={tag} id={id} tag={tag} isOn={hasTag(tags, tag)} />
      ))}
    </View>
  </Card>
);

/** Each tag has its own `useWrite`, so that several can be saved at the same time. */
function TagChip({ id, tag, isOn }: { id: string; tag: string; isOn: boolean }) {
  const { busy, write } = useWrite();
  // Sends the state that is wanted, not an order to flip: a chip that is on sends false. The chip
  // is disabled while its own save runs.
  const toggle = () =>
    write({
      body: !isOn,
      send: (wanted, key) => setCustomerTag(id, tag, wanted, key),
      title: 'Tags',
      failed: 'Could not update tags',
    });
  return <FilterChip label={tag} active={isOn} disabled={busy} onPress={() => void toggle()} />;
}

const styles = StyleSheet.create({ chips: { flexDirection: 'row', flexWrap: 'wrap', gap: Space[2] } });
