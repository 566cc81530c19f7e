/*
 * Puts crew records into the short texts that the crew screens show, with a fallback for each
 * missing value.
 */
import { MAIN_KITCHEN } from '@/domain/crew/form';
import { roleLabel } from '@/domain/crew/options';
import type { CrewMember } from '@/domain/crew/types';
import { formatAgo, type TimeValue } from '@/utils/timeFormatter';

/** The title of all alerts about the crew. */
export const TITLE = 'Crew Management';

export const contactOf = ({ mobile, email }: CrewMember): string => mobile || email || 'No contact';

/**
 * Several kitchens read "K1, K2". An empty array joins to an empty text, so the assigned name and
 * then the main kitchen follow.
 */
export const placeOf = ({ role, kitchenIds, assignedKitchenName }: CrewMember): string =>
  `${roleLabel(role)} • ${kitchenIds.join(', ') || assignedKitchenName || MAIN_KITCHEN}`;

export const crewRelativeTime = (time: TimeValue, now: number): string => formatAgo(time, now) || 'Never';
