/** What Node's script engine must forget, and do in another way, to be like the phones' one. */
import {readFileSync} from 'node:fs'
import {join} from 'node:path'
import type {Platform} from './declarations/libraries.ts'

const known = new Map(
  readFileSync(join(import.meta.dirname, 'engineNames.txt'), 'utf8')
    .trim()
    .split('\n')
    .map(line => line.split(' '))
    .map(([path = '', ...names]) => [path, new Set(names)]),
)
// The engine's own program comes without them; phones have these few.
known.set('Intl', new Set(['Collator', 'DateTimeFormat', 'NumberFormat', 'getCanonicalLocales']))
for (const name of ['DateTimeFormat', 'NumberFormat']) {
  const methods = ['constructor', 'format', 'formatToParts', 'resolvedOptions']
  known.set(`Intl.${name}.prototype`, new Set(methods))
}

const forgetAllBut = (names: Set<string>, object: object) => {
  for (const key of Reflect.ownKeys(object)) {
    if (!names.has(String(key))) Reflect.deleteProperty(object, key)
  }
}

/** What stays missing then is missing on phones. */
export const forgetNewNames = (global: Record<string, any>) => {
  for (const name of Object.getOwnPropertyNames(global)) {
    if (/^[A-Z]/.test(name) && Object(global[name]) === global[name] && !known.has(name)) {
      delete global[name]
    }
  }
  const find = (object: Record<string, any>, name: string) =>
    name === 'TypedArray' ? Object.getPrototypeOf(global.Int8Array) : object[name]
  for (const [path, names] of known) forgetAllBut(names, path.split('.').reduce(find, global))
}

type Part = Intl.DateTimeFormatPart
type Engine = {enter: (value: unknown) => unknown; global: Record<string, any>}

/**
 * Apple's phones cut a written date at every sign that is neither letter nor number, and take the n-th
 * piece for what stands n-th in the pattern: "GMT+9" is a time zone called GMT.
 */
const cutAtSigns = (parts: Part[]) => {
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

export const playFormats = ({enter, global}: Engine, platform: Platform) => {
  if (platform === 'android') return
  delete global.Intl.NumberFormat.prototype.formatToParts
  const {prototype} = global.Intl.DateTimeFormat
  const {formatToParts} = prototype
  prototype.formatToParts = function (time?: number) {
    return enter(cutAtSigns([...formatToParts.call(this, time)]))
  }
}
