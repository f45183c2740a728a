/** What the native halves of the installed libraries offer, read from the libraries themselves. */
import {globSync, readFileSync} from 'node:fs'
import {createRequire} from 'node:module'
import {join} from 'node:path'
import {root} from '../../scripts/run.ts'

export type Platform = 'android' | 'ios'

export type Type = {
  elementType?: Type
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
export type ExpoObject = {functions: Map<string, 'async' | 'sync'>; values: string[]}
type ExpoView = {events: string[]; props: string[]}
export type ExpoModule = ExpoObject & {
  classes: Map<string, ExpoObject>
  views: Map<string, ExpoView>
}

const libraries = join(root, 'node_modules')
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

/** The modules and views whose types the build turns into native code. */
const readSpecs = (platform: Platform) => {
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
      // Excluded everywhere means that it is neither Java nor Objective-C, but C++.
      if (elsewhere.length === 1 && elsewhere[0] === platform) continue
      if (item.type !== 'Component') modules.set(item.moduleName, item)
    }
  }
  return modules
}

const endOfBlock = (text: string, start: number) => {
  let depth = 0
  for (let index = text.indexOf('{', start); index >= 0 && index < text.length; index++) {
    if (text[index] === '{') depth++
    if (text[index] === '}' && --depth === 0) return index
  }
  return start
}

const newObject = (): ExpoObject => ({functions: new Map(), values: []})

const declaration = new RegExp(
  [
    /\b(?<section>Class|View)(?:<\w+>)?\((?:"(?<title>\w+)",? ?)?(?:(?<type>\w+)(?:::class|\.self))?\)/,
    /\b(?<async>Async)?(?:Static)?(?:Async)?Function(?:<[^(]*>)?\(\s*"(?<method>\w+)"/,
    /\b(?:Property|Constant)(?:<[^(]*>)?\(\s*"(?<value>\w+)"/,
    /\bProp(?:<[^(]*>)?\(\s*"(?<prop>\w+)"/,
    /\bEvents\((?<events>[^)]*)\)/,
    /@JS\s+(?:@\w+(?:\([^)]*\))?\s+)*(?<suspend>suspend )?(?:public )?(?:fun|func) (?<plain>\w+)/,
    /@JS\s+(?:@[\w:]+(?:\([^)]*\))?\s+)*(?:val|var|let) (?<constant>\w+)/,
  ]
    .map(part => part.source)
    .join('|'),
  'g',
)

const readExpoModule = (text: string): ExpoModule => {
  const module = {...newObject(), classes: new Map(), views: new Map()}
  let section: {end: number; object: ExpoObject; view?: ExpoView} = {end: Infinity, object: module}
  for (const {groups = {}, index} of text.matchAll(declaration)) {
    if (index > section.end) section = {end: Infinity, object: module}
    const {object, view} = section
    if (groups.section) {
      const name = groups.title ?? groups.type ?? ''
      const end = endOfBlock(text, index)
      if (groups.section === 'Class') {
        section = {end, object: newObject()}
        module.classes.set(name, section.object)
      } else {
        section = {end, object: newObject(), view: {events: [], props: []}}
        module.views.set(name, section.view)
      }
    }
    if (groups.method) object.functions.set(groups.method, groups.async ? 'async' : 'sync')
    if (groups.plain) object.functions.set(groups.plain, groups.suspend ? 'async' : 'sync')
    const value = groups.value ?? groups.constant
    if (value) object.values.push(value)
    if (groups.prop) view?.props.push(groups.prop)
    if (groups.events) view?.events.push(...groups.events.matchAll(/"(\w+)"/g).map(([, n]) => n!))
  }
  return module
}

/** Expo's own kind of modules, which describe themselves in their native code. */
const readExpoModules = (platform: Platform) => {
  const modules = new Map<string, ExpoModule>()
  const [folder, ending] = platform === 'android' ? ['android/src/main', 'kt'] : ['ios', 'swift']
  const files = globSync(
    ['expo*', '@expo/*'].map(name => `${name}/${folder}/**/*.${ending}`),
    {cwd: libraries},
  )
  for (const file of files) {
    const text = readFileSync(join(libraries, file), 'utf8')
    if (!/ModuleDefinition|ExpoModule/.test(text)) continue
    const [, literal, constant] = /(?:\bName|@ExpoModule)\((?:"(\w+)"|(\w+))\)/.exec(text) ?? []
    const name = literal ?? new RegExp(`${constant}\\b.*= "(\\w+)"`).exec(text)?.[1]
    if (name) modules.set(name, readExpoModule(text))
  }
  return modules
}

const javaTypes: [RegExp, string][] = [
  [/^String$/, 'StringTypeAnnotation'],
  [/^(double|int|float|Double|Integer|Float)$/, 'NumberTypeAnnotation'],
  [/^(boolean|Boolean)$/, 'BooleanTypeAnnotation'],
  [/^ReadableMap$/, 'GenericObjectTypeAnnotation'],
  [/^ReadableArray$/, 'ArrayTypeAnnotation'],
  [/^Callback$/, 'FunctionTypeAnnotation'],
]

const readJavaMethod = (name: string, list: string, returns: string): Parameter => {
  const params = list
    .split(',')
    .map(part => part.replace(/@\w+|\bfinal\b/g, '').trim())
    .filter(Boolean)
    .map(part => {
      const [type = '', title = ''] = /:/.test(part)
        ? part
            .split(':')
            .map(half => half.trim().replace('?', ''))
            .reverse()
        : part.split(/\s+/)
      const known = javaTypes.find(([pattern]) => pattern.test(type))?.[1]
      return {name: title, optional: !/^[a-z]/.test(type), typeAnnotation: {type: known ?? type}}
    })
  const isPromise = params.at(-1)?.typeAnnotation.type === 'Promise'
  if (isPromise) params.pop()
  const type = isPromise
    ? 'PromiseTypeAnnotation'
    : returns === 'void'
      ? 'VoidTypeAnnotation'
      : 'Any'
  return {
    name,
    optional: false,
    typeAnnotation: {params, returnTypeAnnotation: {type}, type: 'FunctionTypeAnnotation'},
  }
}

/** Older modules: Java classes whose methods are marked for the script. */
const readJavaModules = () => {
  const modules = new Map<string, TurboModule>()
  const files = globSync('{,@*/}*/android/**/*Module.{java,kt}', {cwd: libraries})
  for (const file of files) {
    const text = readFileSync(join(libraries, file), 'utf8')
    if (!text.includes('@ReactMethod')) continue
    const name =
      /getName\(\)[^"]{0,40}"(\w+)"/.exec(text)?.[1] ??
      /(?:TAG|NAME|SERVICE_NAME|MODULE_NAME) = "(\w+)"/.exec(text)?.[1] ??
      ''
    const moduleName = text.includes('ReactNativeFirebaseModule') ? `RNFB${name}Module` : name
    const methods = [
      ...text.matchAll(
        /@ReactMethod[^]*?(?:(\w+) (\w+)|fun (\w+)) ?\(([^)]*)\)\s*(?:throws|[:{=])/g,
      ),
    ].map(([, returns = 'void', method, kotlin, list = '']) =>
      readJavaMethod(method ?? kotlin ?? '', list, returns),
    )
    modules.set(moduleName, {aliasMap: {}, moduleName, spec: {eventEmitters: [], methods}})
  }
  return modules
}

const appleTypes: [RegExp, string][] = [
  [/NSString/, 'StringTypeAnnotation'],
  [/NSNumber|NSInteger|double|int/, 'NumberTypeAnnotation'],
  [/BOOL/, 'BooleanTypeAnnotation'],
  [/NSDictionary/, 'GenericObjectTypeAnnotation'],
  [/NSArray/, 'ArrayTypeAnnotation'],
]

/** The same for Apple's phones, where methods are marked by a macro. */
const readAppleModules = () => {
  const modules = new Map<string, TurboModule>()
  for (const file of globSync('{,@*/}*/ios/**/*.{m,mm}', {cwd: libraries})) {
    const text = readFileSync(join(libraries, file), 'utf8')
    const moduleName =
      /RCT_EXPORT_MODULE\((\w+)\)/.exec(text)?.[1] ??
      /RCT_EXTERN_MODULE\((\w+)/.exec(text)?.[1] ??
      /@implementation (\w+)/.exec(text)?.[1]
    const found = [
      ...text.matchAll(
        /RCT_(?:EXPORT|EXTERN)_(?:BLOCKING_SYNCHRONOUS_)?METHOD\(\s*(\w+)([^]*?)\)\s*(?:;|\{|RCT_|@end)/g,
      ),
    ]
    if (!moduleName || !/RCT_(EXPORT|EXTERN)_MODULE/.test(text)) continue
    const methods = found.map(([, name = '', list = '']): Parameter => {
      const types = [...list.matchAll(/:\s*\(([^)]*)\)\s*(\w+)/g)]
      const isPromise = types.some(([, type = '']) => type.includes('RCTPromise'))
      const params = types
        .filter(([, type = '']) => !type.includes('RCTPromise'))
        .map(([, type = '', title = '']) => {
          const kind = appleTypes.find(([pattern]) => pattern.test(type))?.[1] ?? type
          return {name: title, optional: type.includes('*'), typeAnnotation: {type: kind}}
        })
      const returnTypeAnnotation = {
        type: isPromise ? 'PromiseTypeAnnotation' : 'VoidTypeAnnotation',
      }
      const type = 'FunctionTypeAnnotation'
      return {name, optional: false, typeAnnotation: {params, returnTypeAnnotation, type}}
    })
    modules.set(moduleName, {aliasMap: {}, moduleName, spec: {eventEmitters: [], methods}})
  }
  return modules
}

/** What the native side answers when the script asks how React Native behaves. */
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
