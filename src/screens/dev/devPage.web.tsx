import { type ComponentType, lazy, Suspense } from 'react';

const UiGallery = lazy(async () => ({ default: (await import('./UiGallery')).UiGallery }));

function GalleryPage() {
  return (
    <Suspense fallback={null}>
      <UiGallery />
    </Suspense>
  );
}

/** What the address asks for instead of the app: "?gallery" shows every part of the shared kit. */
export const DevPage: ComponentType | null = new URLSearchParams(window.location.search).has('gallery')
  ? GalleryPage
  : null;
