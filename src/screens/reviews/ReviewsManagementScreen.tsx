/*
 * Lists the guests' reviews under a head with the QR card, the figures and a status filter. The
 * figures and the reviews are two separate queries, so either can arrive or fail without the
 * other. The chosen filter goes into the reviews query, and also decides the key of the list's
 * content and the words shown when it is empty. Resolving a review happens inside its card.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { ChipRow } from '@/components/ChipRow';
import { EmptyList } from '@/components/EmptyList';
import { Loaded } from '@/components/Loaded';
import { RecordList } from '@/components/RecordList';
import { SectionTitle } from '@/components/SectionTitle';
import { StatTiles } from '@/components/StatTiles';
import { SteadyList } from '@/components/SteadyTaps';
import { TavolPremiumLoader } from '@/components/TavolPremiumLoader';
import { useTabletLayout } from '@/components/useTabletLayout';
import type { ReviewStatus } from '@/domain/reviews/guestReview';
import { useReviewAnalytics, useReviews } from '@/domain/reviews/useReviews';
import { refetchLists } from '@/server/cache/refetchLists';
import { Space } from '@/theme';
import { ReviewCard } from './ReviewCard';
import { ReviewQrCard } from './ReviewQrCard';

/**
 * "all" exists only on this screen; it is turned into `undefined` before the query is made.
 */
const FILTERS: readonly { value: ReviewStatus | 'all'; label: string }[] = [
  { value: 'all', label: 'All' },
  { value: 'NEW', label: 'New' },
  { value: 'OPEN', label: 'Open' },
  { value: 'RESOLVED', label: 'Resolved' },
];

/** The guests' reviews, and the QR code that leads guests to the form for them. */
export function ReviewsManagementScreen() {
  const { isTablet } = useTabletLayout();
  const [filter, setFilter] = useState<ReviewStatus | 'all'>('all');
  const analytics = useReviewAnalytics();
  const reviews = useReviews(filter === 'all' ? undefined : filter);
  // The full-page loader needs both queries to be pending. Once the figures have settled, a filter
  // whose reviews still have to load leaves the head and its chips on screen.
  if (analytics.isPending && reviews.isPending)
    return <TavolPremiumLoader embedded compact title="Reviews" />;
  // `SteadyList` gets the ids in the order of the rows, as one column even when a tablet shows
  // two. Until the reviews arrive, both it and the list work with an empty array.
  return (
    <SteadyList columns={[(reviews.data ?? []).map(({ _id }) => _id)]}>
      <RecordList
        load={reviews}
        rows={reviews.data ?? []}
        keyExtractor={({ _id }) => _id}
        renderItem={({ item }) => <ReviewCard review={item} />}
        columns={isTablet ? 2 : 1}
        contentKey={filter}
        loading="Reviews"
        onRefresh={() => {
          // The list waits only for the reviews query, whose promise is returned. This call is
          // started beside it and not awaited.
          refetchLists('reviews');
          return reviews.refetch();
        }}
        head={
          <>
            <View style={isTablet && styles.beside}>
              <View style={isTablet ? styles.half : styles.above}>
                <ReviewQrCard />
              </View>
              <View style={isTablet && styles.half}>
                <Figures load={analytics} />
              </View>
            </View>
            <SectionTitle>Recent feedback</SectionTitle>
            <ChipRow options={FILTERS} value={filter} onChange={setFilter} accessibilityLabel="Filter" />
          </>
        }
        empty={
          <EmptyList
            scene="empty-no-orders"
            title={filter === 'all' ? 'No reviews yet' : 'No reviews in this filter'}
            subtitle={
              filter === 'all'
                ? 'Share your review QR so guests can leave feedback'
                : 'Try All to see every guest rating'
            }
          />
        }
      />
    </SteadyList>
  );
}

/**
 * Draws nothing while pending, since the list below reports its own loading. After that `Loaded`
 * takes over, and the tiles are built only from figures it hands on. Six tiles at two per row make
 * three rows.
 */
const Figures = ({ load }: { load: ReturnType<typeof useReviewAnalytics> }) =>
  load.isPending ? null : (
    <Loaded load={load} loading="">
      {(figures) => (
        <StatTiles
          perRow={2}
          stats={[
            { label: 'Avg rating', value: figures.avgRating },
            { label: 'Total', value: figures.totalReviews },
            { label: '5-star %', value: `${figures.fiveStarPercent}%` },
            { label: 'Google %', value: `${figures.googleRedirectRate}%` },
            { label: 'Negative', value: figures.negativeReviews },
            { label: 'Pending', value: figures.pendingComplaints },
          ]}
        />
      )}
    </Loaded>
  );

/**
 * On a tablet the two halves share the width and `gap` parts them. On a phone they are stacked,
 * and `above` makes the space instead.
 */
const styles = StyleSheet.create({
  beside: { flexDirection: 'row', gap: Space[3] },
  half: { flex: 1 },
  above: { paddingBottom: Space[3] },
});
