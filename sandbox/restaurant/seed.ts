/*
 * Fills a world with two contrasting restaurants: the first has tax, business days, delivery,
 * kitchens and printers, the second none of these set up. Both begin with newRestaurant and
 * override what differs. Restaurants are inserted first, then kitchens, then the printers that
 * point to them by seeded id.
 */
import { drawnFile } from '../core/painter';
import { mainRestaurantId, otherRestaurantId, seedId } from '../core/seeding';
import type { World } from '../core/world';
import { newRestaurant } from './defaults';
import { drawLogo } from './logo';
import type { Restaurant } from './types';

type Fresh = Omit<Restaurant, 'createdAt' | 'updatedAt'>;

function chandanvelaRasoi(): Fresh {
  const fresh = newRestaurant('Chandanvela Rasoi', mainRestaurantId);
  const address = '14 Amber Lane, Pune 411038';
  // A spread replaces nested groups whole, so settings, delivery and receipts each spread their
  // defaults again. rawMaterialManagement does not and has to name its three members.
  return {
    ...fresh,
    ownerName: 'Meera Salunke',
    phone: '9000000100',
    email: 'hello@chandanvela.test',
    address,
    businessAddress: address,
    city: 'Pune',
    area: 'Amber Lane',
    pincode: '411038',
    fssaiNumber: '11500000000000',
    upiId: 'chandanvela@sandbox',
    logo: '/uploads/logos/1.png',
    latitude: 18.5074,
    longitude: 73.8077,
    settings: {
      ...fresh.settings,
      gstNumber: '27AAAAA0000A1Z5',
      kotQuickTexts: ['Less spicy', 'No onion, no garlic', 'Jain', 'Serve together'],
      rawMaterialManagement: { enabled: true, autoBlockItems: true, autoDeductOnOrderStart: true },
      businessDayEnabled: true,
    },
    delivery: {
      ...fresh.delivery,
      acceptOnlineOrders: true,
      enableDelivery: true,
      minOrderAmount: 200,
      deliveryCharge: 30,
      freeDeliveryAbove: 600,
      serviceablePincodes: ['411038', '411052'],
    },
    hasHadCook: true,
    lastBillSequence: 1062,
    reviewToken: 'chandanvela-counter',
    receipts: { ...fresh.receipts, cloudApiEntitled: true },
  };
}

/**
 * Tax is switched off by the flag, the mode and the percentages together, so that none contradicts
 * another. Delivery and the logo keep their empty or disabled defaults.
 */
function neelkhadiCafe(): Fresh {
  const fresh = newRestaurant('Neelkhadi Café', otherRestaurantId);
  const address = '3 Ferry Steps, Panaji 403001';
  return {
    ...fresh,
    ownerName: 'Tara Bisht',
    phone: '9000000900',
    email: 'hello@neelkhadi.test',
    address,
    businessAddress: address,
    city: 'Panaji',
    area: 'Ferry Steps',
    pincode: '403001',
    settings: {
      ...fresh.settings,
      gstEnabled: false,
      gstMode: 'no_tax',
      defaultGstPercent: 0,
      cgstPercent: 0,
      sgstPercent: 0,
      invoiceNumberFormat: 'sequential',
      qrOrderMode: 'SHARED_SEATING',
      autoAcceptTableQrOrders: true,
    },
    reviewToken: 'neelkhadi-counter',
  };
}

export function seedRestaurants(world: World): void {
  const { logo } = world.restaurants.insert(chandanvelaRasoi());
  // Stored under the path the record itself names, which is also the key by which a new logo later
  // removes this one.
  world.files.set(logo, drawnFile('logo', drawLogo));
  world.restaurants.insert(neelkhadiCafe());

  const kitchens = [
    { name: 'Main Kitchen', station: 'kitchen' },
    { name: 'Bar', station: 'bar' },
    { name: 'Sweets', station: 'dessert' },
  ] as const;
  // Ids count from 1 in the order of the list: Main Kitchen is 1, Bar 2, Sweets 3. The printers
  // below use 1 and 2, so reordering the list would move them to other kitchens.
  kitchens.forEach((kitchen, index) => {
    world.kitchens.insert({
      ...kitchen,
      _id: seedId('kitchens', index + 1),
      restaurantId: mainRestaurantId,
    });
  });

  const printer = {
    restaurantId: mainRestaurantId,
    printerType: 'network',
    copies: 1,
    isBackup: false,
  } as const;
  world.kitchenPrinters.insert({
    ...printer,
    _id: seedId('kitchenPrinters', 1),
    kitchenId: seedId('kitchens', 1),
    printerMac: 'tcp://127.0.0.1:9100',
    printerName: 'Kitchen 80',
    paperWidth: 80,
    isDefault: true,
  });
  // Differs from the first in its narrower paper and in not being the default. Sweets has no
  // printer at all.
  world.kitchenPrinters.insert({
    ...printer,
    _id: seedId('kitchenPrinters', 2),
    kitchenId: seedId('kitchens', 2),
    printerMac: 'tcp://127.0.0.1:9101',
    printerName: 'Bar 58',
    paperWidth: 58,
    isDefault: false,
  });
}
