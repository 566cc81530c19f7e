import type { navigationEn } from '../en/navigation';

export const navigationHi: Record<keyof typeof navigationEn, string> = {
  navigationErrorTitle: 'नेविगेशन',
  navigationErrorBody: 'यह स्क्रीन नहीं खुल सकी। बिलिंग से ☰ मेनू उपयोग करें, या मुख्य टैब पर लौटें।',
  inventoryDrawerGroup: 'इन्वेंटरी',
  navPurchaseOrders: 'खरीद ऑर्डर',
  navPurchaseEntry: 'खरीद एंट्री',
  navInventorySettings: 'इन्वेंटरी सेटिंग्स',
  navInventoryMasters: 'इन्वेंटरी मास्टर',
  navMenuRecipes: 'मेनू रेसिपी',
  navVendors: 'वेंडर',
  navWastage: 'वेस्टेज',
  tabBilling: 'बिलिंग',
  tabOrders: 'ऑर्डर',
  tabReports: 'रिपोर्ट',
  tabSettings: 'सेटिंग्स',
  navBack: 'वापस',
  announcementMaybeLater: 'बाद में',
};
