import type {Parameter, TurboModule, Type} from './declarations/codegenSpecs.ts'
import type {Realm} from './realm.ts'

/**
 * Return values for methods and constants of native modules. Other methods return an empty value of their
 * type.
 */
export type Answers = Record<string, Record<string, unknown>>
export type Native = {
  failures: string[]
  functionsPort?: number
  isOnline?: () => boolean
  platform?: string
  realm: Realm
}

const resolve = (type: Type, {aliasMap}: TurboModule): Type =>
  (type.type === 'TypeAliasTypeAnnotation' && aliasMap[type.name ?? '']) || type

const isNumber = (value: unknown) => typeof value === 'number'
const isRecord = (value: unknown) => typeof value === 'object' && value !== null

const typeChecks: Record<string, (value: unknown) => boolean> = {
  ArrayTypeAnnotation: Array.isArray,
  BooleanTypeAnnotation: value => typeof value === 'boolean',
  DoubleTypeAnnotation: isNumber,
  FloatTypeAnnotation: isNumber,
  FunctionTypeAnnotation: value => typeof value === 'function',
  GenericObjectTypeAnnotation: isRecord,
  Int32TypeAnnotation: isNumber,
  NumberTypeAnnotation: isNumber,
  ObjectTypeAnnotation: isRecord,
  StringTypeAnnotation: value => typeof value === 'string',
}

/** Native code crashes if an argument has the wrong type. */
const hasValidType = (
  value: unknown,
  {optional, typeAnnotation}: Parameter,
  module: TurboModule,
) => {
  const isNullable = optional || typeAnnotation.type === 'NullableTypeAnnotation'
  if (value === null || value === undefined) return isNullable
  const type = resolve(typeAnnotation.typeAnnotation ?? typeAnnotation, module)
  return typeChecks[type.type]?.(value) ?? true
}

const emptyAnswers: Record<string, () => unknown> = {
  ArrayTypeAnnotation: () => [],
  BooleanTypeAnnotation: () => false,
  GenericObjectTypeAnnotation: () => ({}),
  NumberTypeAnnotation: () => 0,
  ObjectTypeAnnotation: () => ({}),
  PromiseTypeAnnotation: () => Promise.resolve(null),
  StringTypeAnnotation: () => '',
}

/** On iOS, React Native Firebase encodes null values in objects, and decodes them for all native modules. */
const decodeNulls = (value: any, platform?: string): any => {
  if (
    platform !== 'ios' ||
    typeof value !== 'object' ||
    value === null ||
    ArrayBuffer.isView(value)
  ) {
    return value
  }
  if (Array.isArray(value)) return value.map(item => decodeNulls(item, platform))
  if (Object.getPrototypeOf(value) !== Object.prototype) return value
  if (value.__rnfbNull === true && Object.keys(value).length === 1) return null
  return Object.fromEntries(
    Object.entries(value).map(([key, item]) => [key, decodeNulls(item, platform)]),
  )
}

export const buildTurboModule = (
  module: TurboModule,
  answers: Record<string, unknown> = {},
  {failures, platform, realm}: Native,
) => {
  const built = realm.toRealm({})
  for (const {name, typeAnnotation} of module.spec.methods) {
    // Methods that older systems lack have a nullable type.
    const {params = [], returnTypeAnnotation} = typeAnnotation.typeAnnotation ?? typeAnnotation
    const answer =
      answers[name] ??
      (returnTypeAnnotation && emptyAnswers[resolve(returnTypeAnnotation, module).type])
    const title = `${module.moduleName}.${name}`
    built[name] = (...args: unknown[]) => {
      if (args.length > params.length) failures.push(`${title} takes ${params.length} arguments`)
      for (const [index, parameter] of params.entries()) {
        if (hasValidType(args[index], parameter, module)) continue
        failures.push(`${title} can't take ${String(args[index])} as its ${parameter.name}`)
      }
      return realm.toRealm(
        typeof answer === 'function'
          ? answer(...args.map(arg => decodeNulls(realm.fromRealm(arg), platform)))
          : answer,
      )
    }
  }
  for (const {name} of module.spec.eventEmitters) {
    built[name] = () => realm.toRealm({remove: () => undefined})
  }
  const {getConstants} = answers
  // Modules of the old architecture have their constants as properties.
  if (getConstants && !built.getConstants) Object.assign(built, realm.toRealm(getConstants))
  return built
}
