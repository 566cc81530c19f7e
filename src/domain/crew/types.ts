/** A kitchen staff account, after `readCrewMember`. */
export interface CrewMember {
  _id: string;
  name: string;
  /** People sign in with their mobile number or e-mail address; one of them may be empty. */
  mobile: string;
  email: string;
  employeeId: string;
  /** One of `CREW_ROLE_OPTIONS`, or another of the server's. */
  role: string;
  kitchenIds: string[];
  assignedKitchenName: string;
  permissions: string[];
  /** Flags by the keys of `CREW_SETTING_OPTIONS`. */
  settings: Record<string, boolean>;
  /** Whether the account may sign in. */
  isActive: boolean;
  isOnline: boolean;
  isPrinterConnected: boolean;
  lastActiveAt: number | string | null;
  todayOrdersCount: number;
}

/** A device on which the account has been used. */
export interface CrewDevice {
  _id: string;
  deviceName: string;
  deviceId: string;
  appVersion: string;
  /** Percent. */
  battery: number | null;
  lastSeen: number | string | null;
  printerName: string;
  pendingPrintCount: number;
  online: boolean;
}

export interface CrewPerformance {
  ordersAcceptedToday: number;
  ordersPreparedToday: number;
  onlineHoursToday: number;
  pendingPrintCount: number;
}

/** What an owner tells a new member of the crew. It is nowhere kept. */
export interface CrewCredentials {
  name: string;
  loginId: string;
  password: string;
  kitchenName: string;
}

/** An update holds the changed members alone, and no password keeps the old one. */
export interface CrewSaveBody {
  name?: string;
  mobile?: string;
  email?: string;
  password?: string;
  employeeId?: string;
  role?: string;
  kitchenIds?: string[];
  assignedKitchenName?: string;
  permissions?: string[];
  settings?: Record<string, boolean>;
  status?: 'active' | 'inactive';
}

export type CrewFilter = 'all' | 'active' | 'inactive' | 'online' | 'offline';
