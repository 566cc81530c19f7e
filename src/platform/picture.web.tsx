import type { PictureProps } from './types';

/** Unpacked beside the page's own work: a list of photos would stall while it scrolls. */
export const Picture = ({ uri, opacity }: PictureProps) => (
  <img
    alt=""
    src={uri}
    decoding="async"
    draggable={false}
    onError={({ currentTarget }) => {
      // Else the browser draws its sign for a broken picture.
      currentTarget.style.visibility = 'hidden';
    }}
    style={{ position: 'absolute', inset: 0, width: '100%', height: '100%', objectFit: 'cover', opacity }}
  />
);
