import { existsSync, readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import { root } from '../../scripts/run';

/*
 * What the native half of the app can do: the modules that the installed packages declare in their Android sources, with
 * their members. A script that asks for anything else fails on a real phone.
 */

/** A value, a class, or a function and how it answers. */
export type Member = 'value' | 'class' | 'function' | 'asyncFunction';
export type Members = Map<string, Member>;

const packages = path.join(root, 'node_modules');

/** Packages with native modules of the older kind. */
const LIBRARIES = [
  '@react-native-async-storage/async-storage',
  '@react-native-community/netinfo',
  '@sentry/react-native',
  'react-native-bluetooth-classic',
  'react-native-maps',
  'react-native-safe-area-context',
  'react-native-screens',
  'react-native-svg',
  'react-native-tcp-socket',
];

function textsBelow(folder: string, names: RegExp): { name: string; text: string }[] {
  return readdirSync(folder, { recursive: true, encoding: 'utf8' })
    .filter((name) => names.test(name))
    .map((name) => ({ name, text: readFileSync(path.join(folder, name), 'utf8') }));
}

const findAll = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map((match) => match[1]!);

const PUBLIC_METHOD = /\b(?:public|override fun)\s+(?:[\w<>.?@]+\s+)?(\w+)\s*\(([^)]*)/g;

function methodsIn(text: string): Members {
  const members: Members = new Map([['getConstants', 'function']]);
  for (const [, name, parameters] of text.matchAll(PUBLIC_METHOD)) {
    members.set(name!, /\bPromise\b/.test(parameters!) ? 'asyncFunction' : 'function');
  }
  return members;
}

/** React Native's own. A class on Android is called as the script's description of it, which has the module's name. */
function coreModules(): [string, Members][] {
  const library = path.join(packages, 'react-native');
  const moduleNames = new Map<string, string>();
  for (const folder of ['src/private', 'Libraries']) {
    for (const { name, text } of textsBelow(path.join(library, folder), /Native\w+\.js$/)) {
      const [module] = findAll(text, /\bget(?:Enforcing)?<\w+>\(\s*'(\w+)'/g);
      if (module) moduleNames.set(path.basename(name, '.js'), module);
    }
  }
  return textsBelow(path.join(library, 'ReactAndroid/src/main/java'), /(Module|Manager)\.kt$/).flatMap(
    ({ text }) => {
      const name = moduleNames.get(findAll(text, /\b(Native\w+)Spec\b/g)[0] ?? '');
      return name ? [[name, methodsIn(text)] as [string, Members]] : [];
    },
  );
}

/** Modules of one package are taken together. */
function libraryModules(library: string): [string, Members][] {
  const texts = textsBelow(path.join(packages, library, 'android/src'), /\.(kt|java)$/)
    .map(({ text }) => text)
    .filter((text) => /@ReactMethod|@ReactModule|ModuleImpl\b|Native\w+Spec\b/.test(text));
  const members = methodsIn(texts.join('\n'));
  const names = texts.flatMap((text) => findAll(text, /\b(?:\w*NAME|TAG)\b[^=;\n]*= "(\w+)"/g));
  return names.map((name) => [name, members]);
}

/** A module of Expo tells all in one place: `Name("ExpoSpeech")`, `AsyncFunction("speak")`, `Class(AudioPlayer::class)`. */
const EXPO_NAME = /\b(?:Name\(|moduleName = )"(\w+)"/g;
const EXPO_MEMBER = /\b(Async|Static|StaticAsync)?(Function|Property|Constant)(?:<[^(]*>)?\(\s*"(\w+)"/g;
const EXPO_CLASS = /\bClass(?:<\w+>)?\("?(\w+)/g;

function expoMembers(text: string): Members {
  const members: Members = new Map(findAll(text, EXPO_CLASS).map((name) => [name, 'class']));
  for (const [, kind, member, name] of text.matchAll(EXPO_MEMBER)) {
    const isAsync = kind?.endsWith('Async');
    members.set(name!, member !== 'Function' ? 'value' : isAsync ? 'asyncFunction' : 'function');
  }
  return members;
}

function expoModules(library: string): [string, Members][] {
  const config = path.join(packages, library, 'expo-module.config.json');
  if (!existsSync(config)) return [];
  const classes: string[] = JSON.parse(readFileSync(config, 'utf8')).android?.modules ?? [];
  if (classes.length === 0) return [];
  const sources = textsBelow(path.join(packages, library, 'android/src'), /\.kt$/);
  return classes.map((className) => {
    const file = `${className.replaceAll('.', path.sep)}.kt`;
    const { text } = sources.find(({ name }) => name.endsWith(file))!;
    return [findAll(text, EXPO_NAME)[0]!, expoMembers(text)];
  });
}

export const declaredModules = new Map([...coreModules(), ...LIBRARIES.flatMap(libraryModules)]);
export const declaredExpoModules = new Map(
  readdirSync(packages)
    .filter((name) => name.startsWith('expo'))
    .flatMap(expoModules),
);
