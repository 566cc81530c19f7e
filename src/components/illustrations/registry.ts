/*
 * Ties each scene key to its title, character and component. The array is the single source: the
 * key list and the lookup map are derived from it once, when the module loads, and the three
 * lookup functions read the map. Importing this module therefore also loads all the scenes.
 */
import type { ComponentType } from 'react';
import { AnalyticsLoadingScene } from './AnalyticsLoadingScene';
import { InventoryEmptyScene } from './InventoryEmptyScene';
import { NoOrdersScene } from './NoOrdersScene';
import { NoPurchaseOrdersScene } from './NoPurchaseOrdersScene';
import { SplashChefSetupScene } from './SplashChefSetupScene';
import { IllustrationTokens, type SceneProps } from './tokens';

/**
 * A new scene needs a member here and an entry in the registry. The compiler rejects an entry with
 * an unlisted key, but does not notice a listed key without an entry.
 */
export type IllustrationSceneKey =
  | 'splash-chef-setup'
  | 'empty-no-orders'
  | 'empty-no-purchase-orders'
  | 'empty-inventory'
  | 'loading-analytics';

export interface IllustrationEntry {
  key: IllustrationSceneKey;
  title: string;
  character: string;
  component: ComponentType<SceneProps>;
}

const { chef, manager, supplier } = IllustrationTokens.characters;

export const illustrationRegistry: readonly IllustrationEntry[] = [
  {
    key: 'splash-chef-setup',
    title: 'Preparing your restaurant workspace…',
    character: chef,
    component: SplashChefSetupScene,
  },
  { key: 'empty-no-orders', title: 'No orders yet.', character: chef, component: NoOrdersScene },
  {
    key: 'empty-no-purchase-orders',
    title: 'No purchase orders found.',
    character: supplier,
    component: NoPurchaseOrdersScene,
  },
  {
    key: 'empty-inventory',
    title: 'No inventory data available.',
    character: supplier,
    component: InventoryEmptyScene,
  },
  {
    key: 'loading-analytics',
    title: 'Preparing insights…',
    character: manager,
    component: AnalyticsLoadingScene,
  },
];

/**
 * Typed by `string` so that callers can look up unchecked keys. If two entries had the same key,
 * the later one would win here, while `ILLUSTRATION_SCENE_KEYS` would hold it twice.
 */
const byKey = new Map<string, IllustrationEntry>(illustrationRegistry.map((entry) => [entry.key, entry]));

export const ILLUSTRATION_SCENE_KEYS = illustrationRegistry.map((entry) => entry.key);

export const getIllustrationEntry = (key: string) => byKey.get(key);

/**
 * An unknown key gives an empty title, whereas the entry and component lookups give `undefined`.
 */
export const getIllustrationTitle = (key: string) => byKey.get(key)?.title ?? '';

export const resolveIllustrationComponent = (key: string) => byKey.get(key)?.component;
