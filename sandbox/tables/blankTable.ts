import type { StoredRecord } from '../core/store';
import type { Table } from './types';

/** A free table without anything that makes it a particular one. */
export const blankTable: Omit<Table, keyof StoredRecord> = {
  tableNumber: '',
  name: '',
  section: null,
  capacity: 4,
  shape: null,
  status: 'available',
  isActive: true,
  location: '',
  reservedTime: null,
  assignedStaff: [],
};
