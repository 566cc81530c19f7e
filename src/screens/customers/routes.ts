import { always, type Routes } from '@/screens/areaRoutes';

export type CustomersRoutes = {
  CrmDashboard: undefined;
  /** Any other segment shows all customers. */
  CrmCustomers: { segment?: 'repeat' | 'inactive90' | 'vip' | 'highSpend' | 'new30' } | undefined;
  CrmAddCustomer: undefined;
  CrmCustomerDetail: { customerId: string; tab?: 'overview' | 'orders' | 'timeline' | 'notes' | 'profile' };
};

export const customersRoutes: Routes<CustomersRoutes> = {
  CrmDashboard: { title: always('CRM') },
  CrmCustomers: { title: always('Customers') },
  CrmAddCustomer: { title: always('Add customer') },
  CrmCustomerDetail: { title: always('Customer') },
};
