import { useState } from 'react';
import { useOneJob } from '@/components/useOneJob';
import { menuItemImageRef } from '@/domain/menu/images';
import { pickSquareImageAssetFromLibrary } from '@/domain/menu/pickPhoto';
import type { PickedImageAsset } from '@/domain/menu/squarePhoto';
import type { MenuItem } from '@/domain/menu/types';
import { useMenuImageDisplayUri } from '@/domain/menu/useMenuImageDisplayUri';

/** The photo in the form: the one that the dish has, a new one, or none. */
export function useDishPhoto(item: MenuItem | undefined) {
  const own = useMenuImageDisplayUri(menuItemImageRef(item)).uri;
  const [picked, setPicked] = useState<PickedImageAsset | null>(null);
  const [isRemoved, setRemoved] = useState(false);
  const [isPreparing, setPreparing] = useState(false);
  const { run } = useOneJob<'pick'>();

  const pick = () =>
    run('pick', async () => {
      const photo = await pickSquareImageAssetFromLibrary({
        onProcessing: () => setPreparing(true),
        denied: 'Allow photo library access to choose a menu photo.',
      });
      setPreparing(false);
      if (!photo) return;
      setPicked(photo);
      setRemoved(false);
    });
  return {
    /** The new photo, which the save has to upload. */
    picked,
    /** The save has to remove the photo that the dish has. */
    isRemoved: isRemoved && own !== '',
    isPreparing,
    shown: isRemoved ? null : (picked?.uri ?? (own || null)),
    pick: () => void pick(),
    remove() {
      setPicked(null);
      setRemoved(true);
    },
  };
}
