/** Reads which native modules and views the installed libraries declare. */
import {readFileSync} from 'node:fs'
import {join} from 'node:path'
import {readExpoModules} from './expo.ts'
import {libraries, type Platform} from './libraries.ts'
import {readAppleModules, readJavaModules} from './bridgeModules.ts'
import {readSpecs} from './codegenSpecs.ts'

/** Default values of React Native's feature flags. */
const readFeatureFlags = () => {
  const folder = join(libraries, 'react-native/ReactCommon/react/featureflags')
  const flags: Record<string, boolean | number> = {}
  for (const name of ['Defaults', 'OverridesOSSStable']) {
    const text = readFileSync(join(folder, `ReactNativeFeatureFlags${name}.h`), 'utf8')
    for (const [, flag = '', value = ''] of text.matchAll(
      /(\w+)\(\) override\s*\{\s*return ([\w.]+);/g,
    )) {
      flags[flag] = JSON.parse(value)
    }
  }
  return flags
}

export type Declarations = ReturnType<typeof readDeclarations>

export const readDeclarations = (platform: Platform) => ({
  expoModules: readExpoModules(platform),
  featureFlags: readFeatureFlags(),
  olderModules: platform === 'android' ? readJavaModules() : readAppleModules(),
  turboModules: readSpecs(platform),
})
