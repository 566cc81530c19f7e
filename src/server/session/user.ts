/** Switches and texts that the restaurant's staff set for everybody. The server may send more than is named here. */
export interface RestaurantSettings {
  autoAcceptTableQrOrders?: boolean;
  qrOrderMode?: 'SHARED_SEATING' | 'SINGLE_ORDER_PER_TABLE';
  rawMaterialManagement?: {
    enabled?: boolean;
    autoDeductOnOrderStart?: boolean;
    autoBlockItems?: boolean;
  };
  kotQuickTexts?: string[];
  billMessagePreset?: string;
  [key: string]: unknown;
}

export interface AuthRestaurant {
  _id?: string;
  id?: string;
  name?: string;
  phone?: string;
  address?: string;
  businessAddress?: string;
  gstNumber?: string;
  fssaiNumber?: string;
  includeGST?: boolean;
  /** Absolute URL. */
  logo?: string;
  settings?: RestaurantSettings;
  [key: string]: unknown;
}

/** The signed-in user as the server sends it, every field kept, after `normalizeAuthUser`. */
export interface AuthUser {
  _id?: string;
  id?: string;
  name?: string;
  email?: string;
  phone?: string;
  /** "owner", "superadmin", "subadmin" or "crew", in any letter case. */
  role?: string;
  /** "ADMIN", "COOK", "CASHIER", "WAITER" or empty, in any letter case. */
  staffRole?: string;
  kitchenStation?: string;
  assignedKitchenId?: string;
  assignedKitchenName?: string;
  printerAutoPrint?: boolean;
  voiceNotification?: boolean;
  permissions?: string[];
  /** Absolute URL. */
  profilePicture?: string;
  restaurant_id?: string;
  restaurantId?: string;
  /** Some replies carry only the restaurant's id. `restaurantOf` gives the record, `restaurantIdOf` the id. */
  restaurant?: AuthRestaurant | string | null;
  [key: string]: unknown;
}
