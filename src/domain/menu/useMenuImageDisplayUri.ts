import { useEffect, useState } from 'react';
import { menuImageFingerprint, remoteImageUri, resolveMenuImageUriForDisplay } from './images';

/** The address of a picture, '' until there is one, and what tells it from others. */
export function useMenuImageDisplayUri(ref: string): { uri: string; fingerprint: string } {
  const remote = remoteImageUri(ref);
  const [file, setFile] = useState({ ref: '', uri: '' });
  useEffect(() => {
    if (remote !== null) return;
    let isCurrent = true;
    void resolveMenuImageUriForDisplay(ref).then((uri) => isCurrent && setFile({ ref, uri }));
    return () => {
      isCurrent = false;
    };
  }, [ref, remote]);
  const uri = remote ?? (file.ref === ref ? file.uri : '');
  return { uri, fingerprint: menuImageFingerprint(ref) };
}
