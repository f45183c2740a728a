const untransformed =
  'node_modules/(?!((jest-)?react-native|@react-native|expo|@expo|@react-navigation|@sentry|@shopify|nitro-core|es-toolkit|jotai|lucide-react-native|i18next|react-i18next|firebase|@firebase|immer|react-redux|@reduxjs|uuid|temporal-(polyfill|utils)))'

/** Tests of rules, slices and the local back end. Without React Native, they start much faster. */
const plain = {
  displayName: 'plain',
  // In the other project, jest-expo reads these aliases from tsconfig.json.
  moduleNameMapper: {
    '^@/(.*)$': '<rootDir>/packages/components/src/$1',
    '^@emulators/(.*)$': '<rootDir>/packages/emulators/src/$1',
  },
  testEnvironment: 'node',
  testMatch: ['<rootDir>/packages/**/*.test.ts', '<rootDir>/scripts/**/*.test.ts'],
  transform: {'\\.[jt]sx?$': 'babel-jest'},
  transformIgnorePatterns: [untransformed],
}

const screens = {
  displayName: 'screens',
  preset: 'jest-expo',
  resolver: '<rootDir>/scripts/jestResolver.cjs',
  setupFilesAfterEnv: ['<rootDir>/scripts/jestSetup.ts'],
  testMatch: ['<rootDir>/packages/**/*.test.tsx'],
  transform: {
    '\\.mjs$': 'babel-jest',
    // The React Compiler memoises components as in the app, but not those of tests, which read mutable mocks.
    '(?<!\\.test)\\.[jt]sx?$': [
      'babel-jest',
      {caller: {bundler: 'jest', name: 'metro', platform: 'ios', supportsReactCompiler: true}},
    ],
  },
  transformIgnorePatterns: [untransformed],
}

module.exports = {
  projects: [plain, screens],
  // The default of 5 seconds is too short on a busy machine.
  testTimeout: 20_000,
  // Workers that have rendered many screens take several seconds to free their memory.
  workerGracefulExitTimeout: 10_000,
}
