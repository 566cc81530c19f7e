/**
 * Every value that a build of the app may change, with the value it has when nobody changes it. To change one, set the
 * environment variable named in the comment while building; it is packed into the app by `app.config.ts` and read there
 * through `platform/appInfo`.
 */
export interface BuildSettings {
  /** APP_VERSION. Shown to users and sent with crash reports. */
  version: string;
  /** APP_VERSION_CODE. The Android build code that the in-app update compares. */
  versionCode: number;
  /** APP_CHANNEL. "sideload", or "play" for a store build, which never installs packages by itself. */
  channel: string;
  /** APP_API_URL. The server's address. Empty in a browser build: the server that served the page. */
  apiUrl: string;
  /** APP_ORDERING_SITE. The public site on which guests order. */
  orderingSite: string;
  /** APP_QR_IMAGE_SERVICE. Draws the QR pictures of links that are handed out. */
  qrImageService: string;
  /** APP_WEBSITE. The maker's website with the legal pages. */
  website: string;
  /** APP_DOWNLOAD_PAGE. Where a newer version of the app can be had. */
  downloadPage: string;
  /** APP_WHATSAPP_LINK, APP_WHATSAPP_SEND_LINK. Open a chat outside the installed messenger. */
  whatsappLink: string;
  whatsappSendLink: string;
  /** APP_SUPPORT_EMAIL, APP_SUPPORT_HOURS. */
  supportEmail: string;
  supportHours: string;
  /** APP_SUPPORT_PHONES. Four lines, comma-separated, twelve digits each: primary, alternate, technical, sales. */
  supportPhones: string[];
  /** APP_PRINTER_PINS. Comma-separated: what Bluetooth printers ask for when they come from the factory. */
  printerPins: string[];
  /** APP_CRASH_KEY. Empty: crash reporting is off. */
  crashKey: string;
  /** APP_MAPS_KEY. Needed by the map on Android. */
  mapsKey: string;
  /** APP_PUSH_SERVICES_FILE. Path of the push service's google-services.json; empty: no push messages. */
  pushServicesFile: string;
  /** APP_REVIEW_LEGACY_HOST. Review links on this earlier host are asked for anew. */
  reviewLegacyHost: string;
}

export const isStoreChannel = (channel: string): boolean => /^\s*play(store)?\s*$/i.test(channel);

export function readBuildSettings(env: Record<string, string | undefined>): BuildSettings {
  const text = (name: string, fallback: string) => env[name]?.trim() || fallback;
  return {
    version: text('APP_VERSION', '2.3.116'),
    versionCode: Number(text('APP_VERSION_CODE', '216')),
    channel: text('APP_CHANNEL', 'sideload'),
    apiUrl: text('APP_API_URL', ''),
    orderingSite: text('APP_ORDERING_SITE', 'https://order.tavolex.example'),
    qrImageService: text('APP_QR_IMAGE_SERVICE', ''),
    website: text('APP_WEBSITE', 'https://tavolex.example'),
    downloadPage: text('APP_DOWNLOAD_PAGE', 'https://tavolex.example/download'),
    whatsappLink: text('APP_WHATSAPP_LINK', 'https://wa.me'),
    whatsappSendLink: text('APP_WHATSAPP_SEND_LINK', 'https://api.whatsapp.com/send'),
    supportEmail: text('APP_SUPPORT_EMAIL', 'support@tavolex.example'),
    supportHours: text('APP_SUPPORT_HOURS', 'Every day, 9 am to 9 pm'),
    supportPhones: text('APP_SUPPORT_PHONES', '919000000001,919000000002,919000000003,919000000004').split(
      ',',
    ),
    printerPins: text('APP_PRINTER_PINS', '0000,1234').split(','),
    crashKey: text('APP_CRASH_KEY', ''),
    mapsKey: text('APP_MAPS_KEY', ''),
    pushServicesFile: text('APP_PUSH_SERVICES_FILE', ''),
    reviewLegacyHost: text('APP_REVIEW_LEGACY_HOST', ''),
  };
}
