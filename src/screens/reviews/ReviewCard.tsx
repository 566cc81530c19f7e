/*
 * Shows one guest review with its stars, text and tags, and lets staff mark a negative one as
 * resolved. The tap goes through the guards against unsteady taps to `resolve`, which hands the
 * review's id to the shared write hook; that hook's `busy` drives the button.
 */
import { Animated, StyleSheet, Text, View } from 'react-native';
import { Button } from '@/components/Button';
import { Icon } from '@/components/Icon';
import { ListCard } from '@/components/ListCard';
import { Pill } from '@/components/Pill';
import { useSteadyTaps } from '@/components/SteadyTaps';
import { useWrite } from '@/components/useWrite';
import type { GuestReview } from '@/domain/reviews/guestReview';
import { resolveReview } from '@/domain/reviews/useReviews';
import { once } from '@/platform/secondTap';
import { Colors, IconSize, Type } from '@/theme';

export function ReviewCard({ review }: { review: GuestReview }) {
  const { _id, title, rating, isPositive, status, text, tags } = review;
  const { busy, write } = useWrite();
  // The colour follows the guest's opinion even when the badge shows the status, so a resolved
  // complaint stays in the error colours.
  const { bg, text: fg } = Colors.badge[isPositive ? 'success' : 'error'];
  // A resolved review leaves the list "New", and the next one moves up under the finger.
  const steady = useSteadyTaps('', _id);
  const resolve = () =>
    write({
      body: _id,
      send: resolveReview,
      title: 'Reviews',
      failed: 'Could not update review',
      done: 'Review marked resolved',
    });
  // `busy` keeps the button and its spinner in place until the write has ended, even if the status
  // turns to RESOLVED before that. Otherwise a positive or resolved review has no button.
  return (
    <ListCard
      title={title}
      badge={<Pill label={status || (isPositive ? 'Positive' : 'Negative')} look={{ bg, fg }} />}
      footer={
        (busy || (!isPositive && status !== 'RESOLVED')) && (
          <Animated.View style={steady.look}>
            <Button
              size="sm"
              variant="secondary"
              label="Mark resolved"
              loading={busy}
              onPress={steady(once(resolve))}
            />
          </Animated.View>
        )
      }
    >
      <Stars rating={rating} />
      {text ? <Text style={styles.text}>{text}</Text> : null}
      {tags.length > 0 && <Text style={styles.tags}>{tags.join(' · ')}</Text>}
    </ListCard>
  );
}

/**
 * A star is filled when its number is at most the rating: 4.5 fills four, 0 fills none. The label
 * describes the five icons as one image.
 */
const Stars = ({ rating }: { rating: number }) => (
  <View role="img" aria-label={`${rating} of 5 stars`} style={styles.stars}>
    {[1, 2, 3, 4, 5].map((star) => (
      <Icon
        key={star}
        name={star <= rating ? 'star' : 'star-outline'}
        size={IconSize.xs}
        color={Colors.warning}
      />
    ))}
  </View>
);

const styles = StyleSheet.create({
  stars: { flexDirection: 'row', alignSelf: 'flex-start' },
  text: { ...Type.body, color: Colors.textPrimary },
  tags: { ...Type.caption, color: Colors.textSecondary },
});
