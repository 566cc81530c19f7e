import type { Routes } from '@/screens/areaRoutes';

export type InventoryRoutes = {
  InventoryHub: undefined;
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
  MenuItemRecipe: { menuItemId: string; menuItemName: string; menuItemPrice: number };
};

export const inventoryRoutes: Routes<InventoryRoutes> = {
  InventoryHub: { title: (t) => t.inventoryHubTitle },
  RawMaterialDetail: { title: (t) => t.inventoryHubTitle },
  RawMaterialForm: {
    title: (t, params) => (params?.materialId ? t.inventoryEditIngredient : t.inventoryAddIngredient),
  },
  InventorySettings: { title: (t) => t.navInventorySettings },
  InventoryMastersHub: { title: (t) => t.navInventoryMasters },
  InventoryMasterList: { title: (t) => t.navInventoryMasters },
  InventoryMasterForm: { title: (t) => t.navInventoryMasters },
  InventoryMasterHsn: { title: (t) => t.mastersHsnTitle },
  MasterLibrary: { title: (t) => t.masterLibraryTitle },
  MasterLibraryBrowse: { title: (t) => t.masterLibraryBrowseTitle },
  MasterLibraryLink: { title: (t) => t.masterLibraryLinkTitle },
  MenuRecipeList: { title: (t) => t.navMenuRecipes },
  MenuItemRecipe: { title: (t) => t.recipeScreenTitle },
};
