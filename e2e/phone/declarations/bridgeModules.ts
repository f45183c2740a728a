import {globSync, readFileSync} from 'node:fs'
import {join} from 'node:path'
import {libraries} from './libraries.ts'
import type {Parameter, TurboModule} from './codegenSpecs.ts'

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

/** Reads Android modules of the old architecture, from Java classes with @ReactMethod. */
export const readJavaModules = () => {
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

/** Reads iOS modules of the old architecture, from their RCT_EXPORT macros. */
export const readAppleModules = () => {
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
