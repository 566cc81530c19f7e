/*
 * Import before fontkit: it decodes "ascii" while it loads, and the script engine on Android knows UTF-8 only, which says
 * the same for such texts.
 */
const Native = globalThis.TextDecoder;

try {
  new Native('ascii');
} catch {
  globalThis.TextDecoder = class extends Native {
    constructor(encoding?: string, options?: ConstructorParameters<typeof Native>[1]) {
      super(encoding === 'ascii' ? 'utf-8' : encoding, options);
    }
  };
}

export {};
