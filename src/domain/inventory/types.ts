export type MaterialCategory = 'KITCHEN' | 'GROCERY' | 'READY_TO_SELL';
export type MaterialAccuracy = 'ignore' | 'approximate' | 'strict';

/** An ingredient. All quantities are in its own `unit`. */
export interface RawMaterial {
  _id: string;
  name: string;
  name_en: string;
  name_hi: string;
  /** One of `MaterialCategory`; older records may have others, or none. */
  category: string;
  /** As it was typed: "kg", "grams", "pcs", "bottles" … */
  unit: string;
  ingredientType: string;
  accuracyType: string;
  allowAutoBlock: boolean;
  /** Missing where nobody has counted yet. */
  currentStock?: number;
  /** 0: there is none. */
  minThreshold: number;
  dailyUsage: number;
  /** Rupees per kilogram or litre for what is kept in grams or millilitres, else per unit. */
  averagePurchasePrice: number;
  /** Rupees per unit. */
  lastPurchasePrice: number;
  costPerUnit: number;
  /** The key of its record in the master library; '' if it isn't linked to one. */
  libraryKey: string;
  updatedAt: string;
}

export interface NewRawMaterial {
  name: string;
  name_en?: string;
  name_hi?: string;
  category: string;
  unit: string;
  minThreshold: number;
  allowAutoBlock: boolean;
  accuracyType?: MaterialAccuracy;
  ingredientType: 'measured' | 'countable';
  currentStock: number;
}

export interface StockAdjustRequest {
  /** In the ingredient's unit, above 0. */
  quantity: number;
  /** That unit, as the user saw it. If another one is set before the change arrives, the server refuses it. */
  unit?: string;
  type: 'add' | 'reduce';
  reason?: string;
}
