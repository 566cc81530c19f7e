import { useState } from 'react';
import { pickSquareImageFromLibrary } from '@/domain/menu/pickPhoto';

export function useNewPicture() {
  const [uri, setUri] = useState<string | null>(null);
  const [isPreparing, setPreparing] = useState(false);
  return {
    /** Where the picture lies on the device. */
    uri,
    /** True while a chosen picture is still being made ready to be sent. */
    isPreparing,
    reset: () => setUri(null),
    async pick(): Promise<void> {
      const picked = await pickSquareImageFromLibrary({ onProcessing: () => setPreparing(true) });
      setPreparing(false);
      if (picked) setUri(picked);
    },
  };
}
