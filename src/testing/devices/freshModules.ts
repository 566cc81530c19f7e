import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { JsxEmit, ModuleKind, ScriptTarget, transpileModule } from 'typescript';

/*
 * Starts parts of the app again and again within one test, each time with empty memory, as the system starts an app that it
 * has ended. Jest can do that too, but needs a hundred times as long.
 */

const SRC = join(__dirname, '../..');

/** What the started app gets in place of the real thing. */
export interface StandIns {
  globals: Record<string, unknown>;
  /** Modules by the name under which they are imported. */
  modules: Record<string, object>;
}

export type Load = <T>(name: string) => T;

type Code = (exports: object, require: (name: string) => unknown, ...globals: unknown[]) => void;

/** For each importing file: the files behind the names that it imports. */
const imports = new Map<string, Map<string, string | null>>();
const codes = new Map<string, Code>();
/** Packages, texts and the pure rules of orders hold no state, so all started apps share them. */
const shared = new Map<string, unknown>();
const isShared = (file: string) => SHARED.some((path) => file.startsWith(path));
const SHARED = ['domain/orders/rules/', 'i18n/en/', 'i18n/hi/'].map((folder) => join(SRC, folder));

/** The file behind an import, a device module's stand-in included; null for a package. */
function fileOf(name: string, importer: string): string | null {
  const known = imports.get(importer) ?? new Map<string, string | null>();
  imports.set(importer, known);
  if (!known.has(name)) known.set(name, findFile(name, importer));
  return known.get(name) ?? null;
}

function findFile(name: string, importer: string): string | null {
  if (!/^(@\/|\.)/.test(name)) return null;
  const path = name.startsWith('@/') ? join(SRC, name.slice(2)) : join(dirname(importer), name);
  const fake = path.replace(/\/platform\/(\w+)$/, '/platform/fakes/$1');
  const found = [fake, path]
    .flatMap((one) => [`${one}.ts`, `${one}.tsx`, `${one}/index.ts`])
    .find((one) => existsSync(one));
  if (!found) throw new Error(`No file for "${name}" in ${importer}`);
  return found;
}

function codeOf(file: string, globals: string[]): Code {
  const known = codes.get(file);
  if (known) return known;
  const { outputText } = transpileModule(readFileSync(file, 'utf8'), {
    fileName: file,
    compilerOptions: {
      module: ModuleKind.CommonJS,
      target: ScriptTarget.ES2022,
      esModuleInterop: true,
      jsx: JsxEmit.ReactJSX,
    },
  });
  const code = new Function('exports', 'require', ...globals, outputText) as Code;
  codes.set(file, code);
  return code;
}

/** Returns a function that loads modules of the newly started app. */
export function freshModules({ globals, modules }: StandIns): Load {
  const own = new Map<string, unknown>();
  const names = Object.keys(globals);
  const values = Object.values(globals);

  function load(name: string, importer: string): unknown {
    if (modules[name]) return modules[name];
    const file = fileOf(name, importer);
    const loaded = !file || isShared(file) ? shared : own;
    const id = file ?? name;
    if (loaded.has(id)) return loaded.get(id);
    if (!file) {
      shared.set(name, require(name));
      return shared.get(name);
    }
    const exports = {};
    loaded.set(id, exports);
    codeOf(file, names)(exports, (inner) => load(inner, file), ...values);
    return exports;
  }

  return <T>(name: string) => load(name, SRC) as T;
}
