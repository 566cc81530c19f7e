import { useState } from 'react';

/**
 * The text of a field whose owner keeps it without blanks around it. What was typed stays in the field as it is, or nobody
 * could type a second word; a change from elsewhere takes its place.
 */
export function useKeptText(kept: string) {
  const [typed, setTyped] = useState(kept);
  return [typed.trim() === kept ? typed : kept, setTyped] as const;
}
