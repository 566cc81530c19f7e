/*
 * Registers the status change of a review under the 'reviews' key, with only the status as its
 * members, not the note.
 */
import { defineWrites } from '@/server/offline/writeKinds';

defineWrites({
  route: 'PATCH /reviews/:id/status',
  shownIn: ['reviews'],
  members: ({ status }) => ({ status }),
});
