/** In the order in which they are offered. */
export const CUSTOMER_TYPES = ['regular', 'vip', 'corporate', 'walk_in', 'wholesale'] as const;

export interface CrmDashboardStats {
  totalCustomers: number;
  /** In the last 30 days. */
  newCustomers: number;
  repeatCustomers: number;
  /** In rupees, as all amounts here. */
  revenueFromRepeatCustomers: number;
  /** Not seen for 90 days. */
  inactive90: number;
  vipCount: number;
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
  createdByName: string;
  createdAt: string;
}

export interface CrmEvent {
  id: string;
  title: string;
  createdAt: string;
  /** Words joined by "_". */
  type: string;
}

export interface CrmOrder {
  id: string;
  orderNumber: string;
  date: string;
  orderType: string;
  tableNumber: string;
  paymentMethod: string;
  amount: number;
}

/** What staff type about a customer; '' is nothing. */
export interface CustomerProfile {
  name: string;
  /** Digits only. */
  phone: string;
  email: string;
  address: string;
  /** YYYY-MM-DD, as is the anniversary. */
  birthday: string;
  anniversary: string;
  /** One of `CUSTOMER_TYPES`. */
  customerType: string;
  companyName: string;
  gstNumber: string;
  allergies: string;
  dietaryPreferences: string;
  preferredTable: string;
}

/** An emptied field is sent as ''. */
export type CustomerChange = Partial<CustomerProfile>;

/** Blank fields are left out. */
export interface NewCustomer extends Omit<CustomerChange, 'preferredTable'> {
  phone: string;
  alternatePhone?: string;
  gender?: string;
  staffNote?: string;
  tags?: string[];
  primarySource?: string;
}

/** A customer as lists have him. */
export interface CrmCustomerRow extends Pick<CustomerProfile, 'name' | 'phone' | 'customerType'> {
  id: string;
  /** Where he came from: words joined by "_". */
  primarySource: string;
  totalOrders: number;
  totalSpent: number;
}

/** All that is known of a customer. The figures are the server's. */
export interface CrmCustomer extends CrmCustomerRow, CustomerProfile {
  tags: string[];
  lifetimeValue: number;
  avgOrderValue: number;
  highestBill: number;
  visitCount: number;
  /** '' before the first visit. */
  lastVisitAt: string;
  daysSinceLastVisit: number | null;
  favoriteItems: string[];
  /** Newest first, as the two lists below. */
  notes: CrmNote[];
  timeline: CrmEvent[];
  orders: CrmOrder[];
}

export interface CrmPhoneLookupResult {
  found?: boolean;
  name?: string;
}
