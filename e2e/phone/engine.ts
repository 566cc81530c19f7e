import vm from 'node:vm';

/*
 * Makes of Node.js's engine the one on phones: what that lacks goes, and "en-CA" writes dates as it does there, month
 * first. A class of the script's own world is needed where the script asks what something is an instance of.
 */
const PHONE_ENGINE = `
  delete Array.prototype.toSorted;
  delete globalThis.FinalizationRegistry;
  Intl = {
    Collator: Intl.Collator,
    NumberFormat: Intl.NumberFormat,
    DateTimeFormat: class extends Intl.DateTimeFormat {
      constructor(locale, options) {
        super(locale === 'en-CA' ? 'en-US' : locale, options);
      }
    },
  };
  Date = class extends Date {
    constructor(...parts) {
      super(...(parts.length > 0 ? parts : [nativePerformanceNow()]));
    }
    static now() {
      return nativePerformanceNow();
    }
  };
  TextEncoder = class {
    encode(text) {
      return Uint8Array.from(unescape(encodeURIComponent(text)), (letter) => letter.charCodeAt(0));
    }
  };
`;

/** A world of its own for one run of a script, with the phone's globals. */
export function createEngine(globals: object): vm.Context {
  const context = vm.createContext(globals);
  vm.runInContext(PHONE_ENGINE, context);
  return context;
}
