import { type ComponentType, lazy, Suspense } from 'react';

const UiGallery = lazy(async () => ({ default: (await import('./UiGallery')).UiGallery }));

function GalleryPage() {
  return (
    <Suspense fallback={null}>
      <UiGallery />
    </Suspense>
  );
}

/** With "?gallery" in the address the browser shows the gallery of shared components instead of the app. */
export const DevPage: ComponentType | null = new URLSearchParams(window.location.search).has('gallery')
  ? GalleryPage
  : null;
