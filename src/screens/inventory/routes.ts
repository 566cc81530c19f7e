/*
 * Lists the inventory screens with the title, the component and the access gate of each.
 * InventoryRoutes says which params a route takes, and the table is typed by it, so a new or
 * renamed route has to be changed in both. Each import sits inside a function given to lazyScreen,
 * so reading this table doesn't load the screens themselves.
 */
import type { Gate, Routes } from '@/screens/areaRoutes';
import { lazyScreen } from '@/screens/lazyScreen';
import { stockGate } from './stockGate';

/**
 * Undefined stands for a route that takes no params.
 */
export type InventoryRoutes = {
  InventoryHub: undefined;
  /**
   * The recipe editor replaces itself with this route when an ingredient lacks stock, so a change
   * of the param has to be made there too.
   */
  RawMaterialDetail: { materialId: string };
  /** Without an id it makes a new ingredient. */
  RawMaterialForm: { materialId?: string } | undefined;
  InventorySettings: undefined;
  InventoryMastersHub: undefined;
  InventoryMasterList: { masterType: string };
  /** Without an id it makes a new record. */
  InventoryMasterForm: { masterType: string; masterId?: string };
  InventoryMasterHsn: undefined;
  MasterLibrary: undefined;
  MasterLibraryBrowse: undefined;
  MasterLibraryLink: undefined;
  MenuRecipeList: undefined;
  /**
   * The name and price travel along with the id, so the screen has them without looking up the
   * dish.
   */
  MenuItemRecipe: { menuItemId: string; menuItemName: string; menuItemPrice: number };
};

/**
 * These three gates take over the check of stockGate and change only the title, so a change to
 * whom stockGate allows applies to them as well.
 */
const recipeGate: Gate = { ...stockGate, title: (t) => t.recipeAccessTitle };
const mastersGate: Gate = { ...stockGate, title: (t) => t.mastersAccessTitle };
const libraryGate: Gate = { ...stockGate, title: (t) => t.masterLibraryAccessTitle };

export const inventoryRoutes: Routes<InventoryRoutes> = {
  InventoryHub: {
    title: (t) => t.inventoryHubTitle,
    screen: lazyScreen(async () => (await import('./hub/InventoryHubScreen')).InventoryHubScreen),
    gate: stockGate,
  },
  RawMaterialDetail: {
    // The params hold an id but no name, so the title is the same as the hub's.
    title: (t) => t.inventoryHubTitle,
    screen: lazyScreen(
      async () => (await import('./detail/RawMaterialDetailScreen')).RawMaterialDetailScreen,
    ),
    gate: stockGate,
  },
  RawMaterialForm: {
    // The params as a whole may be undefined, hence the optional access. Both undefined and {}
    // give the title for adding; { materialId: 'a' } gives the one for editing.
    title: (t, params) => (params?.materialId ? t.inventoryEditIngredient : t.inventoryAddIngredient),
    screen: lazyScreen(async () => (await import('./form/RawMaterialFormScreen')).RawMaterialFormScreen),
    gate: stockGate,
  },
  InventorySettings: {
    title: (t) => t.navInventorySettings,
    screen: lazyScreen(
      async () => (await import('./settings/InventorySettingsScreen')).InventorySettingsScreen,
    ),
    gate: { ...stockGate, title: (t) => t.inventorySettingsAccessTitle },
  },
  InventoryMastersHub: {
    title: (t) => t.navInventoryMasters,
    screen: lazyScreen(
      async () => (await import('./masters/hub/InventoryMastersHubScreen')).InventoryMastersHubScreen,
    ),
    gate: mastersGate,
  },
  InventoryMasterList: {
    // The same title for every masterType; the form below shares it too.
    title: (t) => t.navInventoryMasters,
    screen: lazyScreen(
      async () => (await import('./masters/records/InventoryMasterListScreen')).InventoryMasterListScreen,
    ),
    gate: mastersGate,
  },
  InventoryMasterForm: {
    title: (t) => t.navInventoryMasters,
    screen: lazyScreen(
      async () => (await import('./masters/records/InventoryMasterFormScreen')).InventoryMasterFormScreen,
    ),
    gate: mastersGate,
  },
  InventoryMasterHsn: {
    title: (t) => t.mastersHsnTitle,
    screen: lazyScreen(
      async () => (await import('./masters/records/InventoryMasterHsnScreen')).InventoryMasterHsnScreen,
    ),
    gate: mastersGate,
  },
  MasterLibrary: {
    title: (t) => t.masterLibraryTitle,
    screen: lazyScreen(
      async () => (await import('./masters/library/MasterLibraryScreen')).MasterLibraryScreen,
    ),
    gate: libraryGate,
  },
  MasterLibraryBrowse: {
    title: (t) => t.masterLibraryBrowseTitle,
    screen: lazyScreen(
      async () => (await import('./masters/library/MasterLibraryBrowseScreen')).MasterLibraryBrowseScreen,
    ),
    gate: libraryGate,
  },
  MasterLibraryLink: {
    title: (t) => t.masterLibraryLinkTitle,
    screen: lazyScreen(
      async () => (await import('./masters/library/MasterLibraryLinkScreen')).MasterLibraryLinkScreen,
    ),
    gate: libraryGate,
  },
  MenuRecipeList: {
    title: (t) => t.navMenuRecipes,
    screen: lazyScreen(async () => (await import('./recipes/MenuRecipeListScreen')).MenuRecipeListScreen),
    gate: recipeGate,
  },
  MenuItemRecipe: {
    // The general title, without the dish's name; the editor sets one with the name through
    // useRecipeHeader.
    title: (t) => t.recipeScreenTitle,
    screen: lazyScreen(async () => (await import('./recipes/MenuItemRecipeScreen')).MenuItemRecipeScreen),
    gate: recipeGate,
  },
};
