/*
 * Hindi names for tabs, menu entries and the back button, with texts for a screen that fails to
 * open and a device that doesn't respond.
 */
import type { navigationEn } from '../en/navigation';

/**
 * The English table decides which keys exist, so a new label has to be added in both languages
 * together.
 */
export const navigationHi: Record<keyof typeof navigationEn, string> = {
  navigationErrorTitle: 'नेविगेशन',
  navigationErrorBody: 'यह स्क्रीन नहीं खुल सकी। बिलिंग से ☰ मेनू उपयोग करें, या मुख्य टैब पर लौटें।',
  inventoryDrawerGroup: 'स्टॉक',
  navPurchaseOrders: 'खरीद ऑर्डर',
  navPurchaseEntry: 'खरीद एंट्री',
  navInventorySettings: 'स्टॉक सेटिंग्स',
  navInventoryMasters: 'स्टॉक मास्टर',
  navMenuRecipes: 'मेनू रेसिपी',
  navVendors: 'सप्लायर',
  navWastage: 'वेस्टेज',
  tabBilling: 'बिलिंग',
  tabOrders: 'ऑर्डर',
  tabReports: 'रिपोर्ट',
  tabSettings: 'सेटिंग्स',
  navBack: 'वापस',
  startStuck: 'यह डिवाइस जवाब नहीं दे रहा',
  startStuckAdvice: 'इसका सुरक्षित स्टोरेज व्यस्त है। थोड़ा रुककर फिर कोशिश करें; तब भी न खुले तो डिवाइस रीस्टार्ट करें।',
  announcementMaybeLater: 'बाद में',
};
