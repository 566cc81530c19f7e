import { useState } from 'react';

/**
 * The text of a field whose owner stores it trimmed. The field keeps the text as it was typed: without the blank at
 * its end nobody could begin a second word. If the owner's text changes for another reason, the field shows that.
 */
export function useKeptText(kept: string) {
  const [typed, setTyped] = useState(kept);
  return [typed.trim() === kept ? typed : kept, setTyped] as const;
}
