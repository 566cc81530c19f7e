// Whoever has another one exported would test the app's development build.
process.env.NODE_ENV = 'test';

/** Packages that ship untranspiled modules and so must go through Babel in tests too. */
const transpiled = [
  '(jest-)?react-native',
  '@react-native(-community)?',
  'expo(nent)?',
  '@expo(nent)?/.*',
  '@expo-google-fonts/.*',
  'react-navigation',
  '@react-navigation/.*',
  '@sentry/react-native',
  'fontkit',
  'restructure',
  'dfa',
  'unicode-trie',
  'unicode-properties',
];

/** Unit tests never touch a real device: a module of src/platform is replaced by its fake when it has one. */
const moduleNameMapper = {
  // Its variant for Node.js asks for import.meta, which Babel's modules don't have.
  '^#binary-trie$': '<rootDir>/node_modules/unicode-properties/binaryTrie.browser.js',
  '^@/platform/([A-Za-z]+)$': ['<rootDir>/src/platform/fakes/$1', '<rootDir>/src/platform/$1'],
  '^@/(.*)$': '<rootDir>/src/$1',
  '^@assets/(.*)$': '<rootDir>/assets/$1',
  '^@sandbox/(.*)$': '<rootDir>/sandbox/$1',
};

module.exports = {
  // A busy machine takes its time to load an app.
  testTimeout: 30_000,
  testSequencer: '<rootDir>/scripts/testSequencer.js',
  projects: [
    {
      displayName: 'app',
      preset: 'jest-expo/android',
      testMatch: ['<rootDir>/src/**/*.test.{ts,tsx}'],
      transformIgnorePatterns: [`/node_modules/(?!(${transpiled.join('|')}))`],
      // A real one would go on trying to connect after the last test.
      moduleNameMapper: { '^socket\\.io-client$': '<rootDir>/src/testing/silentSocket', ...moduleNameMapper },
    },
    {
      displayName: 'sandbox',
      testEnvironment: 'node',
      testMatch: ['<rootDir>/{e2e,sandbox,scripts}/**/*.test.ts'],
      transform: { '\\.[jt]sx?$': 'babel-jest' },
      transformIgnorePatterns: [`/node_modules/(?!(${transpiled.join('|')}))`],
      moduleNameMapper,
    },
  ],
};
