import { useState } from 'react';
import { pickSquareImageFromLibrary } from '@/domain/menu/pickPhoto';

/** A picture that the user chooses in place of the one there is. */
export function useNewPicture() {
  const [uri, setUri] = useState<string | null>(null);
  const [isPreparing, setPreparing] = useState(false);
  return {
    /** On the device. */
    uri,
    /** It is chosen but can't be sent yet. */
    isPreparing,
    reset: () => setUri(null),
    async pick(): Promise<void> {
      const picked = await pickSquareImageFromLibrary({ onProcessing: () => setPreparing(true) });
      setPreparing(false);
      if (picked) setUri(picked);
    },
  };
}
