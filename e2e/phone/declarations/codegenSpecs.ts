import {globSync, readFileSync} from 'node:fs'
import {createRequire} from 'node:module'
import {join} from 'node:path'
import {libraries, type Platform} from './libraries.ts'

export type Type = {
  name?: string
  params?: Parameter[]
  properties?: Parameter[]
  returnTypeAnnotation?: Type
  type: string
  typeAnnotation?: Type
}
export type Parameter = {name: string; optional: boolean; typeAnnotation: Type}
export type TurboModule = {
  aliasMap: Record<string, Type>
  excludedPlatforms?: string[]
  moduleName: string
  spec: {eventEmitters: {name: string}[]; methods: Parameter[]}
}

const {combineSchemas} = createRequire(import.meta.url)(
  join(libraries, '@react-native/codegen/lib/cli/combine/combine-js-to-schema.js'),
)

const specFolders = () => [
  'react-native/src/private',
  'react-native/Libraries',
  ...globSync(['*/package.json', '@*/*/package.json'], {cwd: libraries}).flatMap(file => {
    const {codegenConfig} = JSON.parse(readFileSync(join(libraries, file), 'utf8'))
    return codegenConfig?.jsSrcsDir ? join(file, '..', codegenConfig.jsSrcsDir) : []
  }),
]

/** Reads modules and views of the new architecture, from their codegen specs. */
export const readSpecs = (platform: Platform) => {
  const modules = new Map<string, TurboModule>()
  const files = globSync(
    specFolders().map(folder => `${folder}/**/*.{js,ts,tsx}`),
    {cwd: libraries, exclude: file => /__tests__|node_modules/.test(file)},
  )
  for (const file of files) {
    if (/\.(d|web)\.|__mocks__/.test(file)) continue
    const text = readFileSync(join(libraries, file), 'utf8')
    if (!/codegenNativeComponent<|extends TurboModule/.test(text)) continue
    const schema = combineSchemas([join(libraries, file)])
    for (const item of Object.values<any>(schema.modules)) {
      const elsewhere = item.excludedPlatforms?.map((name: string) => name.toLowerCase()) ?? []
      // A module that is excluded on both platforms is written in C++.
      if (elsewhere.length === 1 && elsewhere[0] === platform) continue
      if (item.type !== 'Component') modules.set(item.moduleName, item)
    }
  }
  return modules
}
