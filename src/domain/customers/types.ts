/* What the server tells about the restaurant's customers. Everything but the ids can be missing in older records. */

export interface CrmDashboardStats {
  totalCustomers?: number;
  /** In the last 30 days. */
  newCustomers?: number;
  repeatCustomers?: number;
  /** In rupees, as all amounts here. */
  revenueFromRepeatCustomers?: number;
  /** Not seen for 90 days. */
  inactive90?: number;
  vipCount?: number;
}

export type CrmSegment = 'today' | 'recent' | 'repeat' | 'vip' | 'inactive90' | 'highSpend' | 'new30';

export interface CrmListParams {
  search?: string;
  /** Missing: all customers. */
  segment?: CrmSegment;
  limit?: number;
}

export interface CrmNote {
  _id: string;
  text: string;
  createdByName?: string;
  createdAt?: string;
}

export interface CrmEvent {
  id: string;
  title: string;
  createdAt?: string;
  /** Words joined by "_". */
  type?: string;
}

export interface CrmOrder {
  id: string;
  orderNumber?: string;
  date?: string;
  orderType?: string;
  tableNumber?: string;
  paymentMethod?: string;
  amount?: number;
}

/** One customer. Rows of the list carry only name, phone, counts, source and type. */
export interface CrmCustomer extends CustomerChange {
  id: string;
  /** Where the customer came from: words joined by "_". */
  primarySource?: string;
  tags?: string[];
  lifetimeValue?: number;
  totalSpent?: number;
  totalOrders?: number;
  visitCount?: number;
  avgOrderValue?: number;
  highestBill?: number;
  lastVisitAt?: string;
  lastOrderDate?: string;
  daysSinceLastVisit?: number;
  favoriteItems?: string[];
  notes?: CrmNote[];
  timeline?: CrmEvent[];
  orders?: CrmOrder[];
}

/** What staff type about a customer. An emptied field is sent as ''. */
export interface CustomerChange {
  name?: string;
  /** Digits only. */
  phone?: string;
  email?: string;
  address?: string;
  /** YYYY-MM-DD, as is the anniversary. */
  birthday?: string;
  anniversary?: string;
  /** "regular", "vip", "corporate", "walk_in" or "wholesale". */
  customerType?: string;
  companyName?: string;
  gstNumber?: string;
  allergies?: string;
  dietaryPreferences?: string;
  preferredTable?: string;
}

/** Blank fields are left out. */
export interface NewCustomer extends Omit<CustomerChange, 'preferredTable'> {
  phone: string;
  alternatePhone?: string;
  gender?: string;
  staffNote?: string;
  tags?: string[];
  primarySource?: string;
}

export interface CrmPhoneLookupResult {
  found?: boolean;
  name?: string;
}
