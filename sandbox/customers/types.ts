import type { StoredRecord } from '../core/store';

export interface CustomerNote {
  _id: string;
  text: string;
  createdByName: string;
  createdAt: string;
}

export interface TimelineEntry {
  id: string;
  title: string;
  type: 'order' | 'note' | 'tag' | 'created';
  createdAt: string;
}

/** What is stored of a customer. Every figure about visits and money is worked out from the orders at each read. */
export interface Customer extends StoredRecord {
  name: string;
  /** The last 10 digits; unique within the restaurant. */
  phone: string;
  alternatePhone: string;
  email: string;
  address: string;
  /** "YYYY-MM-DD" or "". */
  birthday: string;
  anniversary: string;
  gender: string;
  customerType: 'regular' | 'vip' | 'corporate' | 'walk_in' | 'wholesale';
  companyName: string;
  gstNumber: string;
  allergies: string;
  dietaryPreferences: string;
  preferredTable: string;
  primarySource: 'manual' | 'dine_in' | 'counter' | 'online_order' | 'qr_order';
  tags: string[];
  /** When each tag was given. */
  tagLog: TimelineEntry[];
  /** Newest first. */
  notes: CustomerNote[];
}
