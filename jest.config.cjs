const untransformed =
  'node_modules/(?!((jest-)?react-native|@react-native|expo|@expo|@react-navigation|@shopify|nitro-core|es-toolkit|jotai|lucide-react-native|i18next|react-i18next|firebase|@firebase|immer|react-redux|@reduxjs|uuid|temporal-(polyfill|utils)))'

/** Plain rules, slices and the local back end need no React Native and start in a fraction of the time. */
const plain = {
  displayName: 'plain',
  // The screens' preset reads it from tsconfig.json.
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
  transform: {'\\.mjs$': 'babel-jest'},
  transformIgnorePatterns: [untransformed],
}

// A machine that does much else takes its time.
module.exports = {
  projects: [plain, screens],
  testTimeout: 20_000,
  // A worker that has run many screens needs a while to give its memory back.
  workerGracefulExitTimeout: 10_000,
}
