import { type Static, Type } from '@sinclair/typebox';
import { readBuildSettings } from '../../buildSettings';

/** Switches that change how the server behaves, for tests of the app's handling of such servers. */
export const Options = Type.Object({
  /** Life of access tokens. */
  accessSeconds: Type.Integer({ minimum: 1 }),
  /** How long a replaced refresh token still answers the pair that replaced it. */
  refreshGraceSeconds: Type.Integer({ minimum: 0 }),
  /** false: these routes answer as if the server didn't know them. */
  ordersTabRoutes: Type.Boolean(),
  onlineOrdersRoutes: Type.Boolean(),
  reviewQrRoutes: Type.Boolean(),
  /** A new order shows its bill number only from this read on. */
  billNumberAfterReads: Type.Integer({ minimum: 0 }),
  billPrintTokens: Type.Boolean(),
  /** Tables and purchases carry ids in place of whole records. */
  orderRefsAsIds: Type.Boolean(),
  /** "unprinted": an add-on ticket holds everything that isn't printed yet instead of its own lines alone. */
  addOnJobItems: Type.Union([Type.Literal('own'), Type.Literal('unprinted')]),
  /** Prices of purchasing leave as {"$numberDecimal": "12.50"}. */
  decimalObjects: Type.Boolean(),
  appVersion: Type.Union([Type.Record(Type.String(), Type.Unknown()), Type.Null()]),
  announcement: Type.Union([Type.Record(Type.String(), Type.Unknown()), Type.Null()]),
});

type SandboxOptions = Static<typeof Options>;

/** The switches that take whole families of routes away. */
export type RouteSwitch = 'ordersTabRoutes' | 'onlineOrdersRoutes' | 'reviewQrRoutes';

/** The version that these sources build: nobody who runs it is offered an update. */
const { versionCode, version } = readBuildSettings(process.env);

export const defaultOptions = (): SandboxOptions => ({
  accessSeconds: 900,
  refreshGraceSeconds: 60,
  ordersTabRoutes: true,
  onlineOrdersRoutes: true,
  reviewQrRoutes: true,
  billNumberAfterReads: 0,
  billPrintTokens: false,
  orderRefsAsIds: false,
  addOnJobItems: 'own',
  decimalObjects: false,
  appVersion: { latestVersionCode: versionCode, latestVersionName: version },
  announcement: null,
});
