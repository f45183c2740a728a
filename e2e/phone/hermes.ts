/** Adapts Node's JavaScript engine to Hermes: removes what Hermes lacks, and changes different behaviour. */
import {readFileSync} from 'node:fs'
import {join} from 'node:path'
import type {Platform} from './declarations/libraries.ts'

const hermesNames = new Map(
  readFileSync(join(import.meta.dirname, 'hermesGlobals.txt'), 'utf8')
    .trim()
    .split('\n')
    .map(line => line.split(' '))
    .map(([path = '', ...names]) => [path, new Set(names)]),
)
// Available in React Native, but not in the Hermes command line program that the list was made with.
hermesNames.set(
  'Intl',
  new Set(['Collator', 'DateTimeFormat', 'NumberFormat', 'getCanonicalLocales']),
)
for (const name of ['DateTimeFormat', 'NumberFormat']) {
  const methods = ['constructor', 'format', 'formatToParts', 'resolvedOptions']
  hermesNames.set(`Intl.${name}.prototype`, new Set(methods))
}

const deleteAllExcept = (names: Set<string>, object: object) => {
  for (const key of Reflect.ownKeys(object)) {
    if (!names.has(String(key))) Reflect.deleteProperty(object, key)
  }
}

/** Removes globals and methods that Hermes doesn't have, so that using them fails as on a phone. */
export const removeUnsupportedGlobals = (global: Record<string, any>) => {
  for (const name of Object.getOwnPropertyNames(global)) {
    if (/^[A-Z]/.test(name) && Object(global[name]) === global[name] && !hermesNames.has(name)) {
      delete global[name]
    }
  }
  const find = (object: Record<string, any>, name: string) =>
    name === 'TypedArray' ? Object.getPrototypeOf(global.Int8Array) : object[name]
  for (const [path, names] of hermesNames)
    deleteAllExcept(names, path.split('.').reduce(find, global))
}

type Part = Intl.DateTimeFormatPart
type Engine = {toRealm: (value: unknown) => unknown; global: Record<string, any>}

/**
 * On iOS, Hermes splits a formatted date at each character that isn't a letter or digit, and assigns the
 * parts by position. "GMT+9" becomes the time zone "GMT", for example.
 */
const splitAtPunctuation = (parts: Part[]) => {
  const pattern = parts
    .flatMap(({type, value}): string[] => (type === 'literal' ? [...value] : [type]))
    .filter((sign, index, signs) => sign !== signs[index - 1])
  const pieces =
    parts
      .map(({value}) => value)
      .join('')
      .match(/[\p{L}\p{M}\p{N}]+|./gu) ?? []
  return pieces.map((value, index) => {
    const type = pattern[index] ?? ''
    return {type: /^\w{2,}$/.test(type) ? type : 'literal', value}
  })
}

export const simulateFormats = ({toRealm, global}: Engine, platform: Platform) => {
  if (platform === 'android') return
  delete global.Intl.NumberFormat.prototype.formatToParts
  const {prototype} = global.Intl.DateTimeFormat
  const {formatToParts} = prototype
  prototype.formatToParts = function (time?: number) {
    return toRealm(splitAtPunctuation([...formatToParts.call(this, time)]))
  }
}
