/** Reads the width of Roboto's characters from the font files. */
import {readFileSync} from 'node:fs'
import {join} from 'node:path'
import {root} from '../../scripts/run.ts'

export const fontFile = (weight: number) => {
  const name =
    ['400Regular', '500Medium', '600SemiBold', '700Bold'].find(one => parseInt(one) >= weight) ??
    '700Bold'
  return join(root, `node_modules/@expo-google-fonts/roboto/${name}/Roboto_${name}.ttf`)
}
const read = (file: string) => {
  const data = readFileSync(file)
  const tables: Record<string, number> = {}
  for (let index = 0; index < data.readUInt16BE(4); index++) {
    const at = 12 + index * 16
    tables[data.toString('latin1', at, at + 4)] = data.readUInt32BE(at + 8)
  }
  const units = data.readUInt16BE(tables.head! + 18)
  const count = data.readUInt16BE(tables.hhea! + 34)
  const advance = (glyph: number) =>
    data.readUInt16BE(tables.hmtx! + 4 * Math.min(glyph, count - 1)) / units
  const widths = new Map<number, number>()
  const cmap = tables.cmap!
  for (let index = 0; index < data.readUInt16BE(cmap + 2); index++) {
    const at = cmap + data.readUInt32BE(cmap + 8 + index * 8)
    if (data.readUInt16BE(at) !== 4) continue
    const segments = data.readUInt16BE(at + 6) / 2
    for (let segment = 0; segment < segments; segment++) {
      const end = data.readUInt16BE(at + 14 + 2 * segment)
      const start = data.readUInt16BE(at + 16 + 2 * (segments + segment))
      const delta = data.readUInt16BE(at + 16 + 2 * (2 * segments + segment))
      const place = at + 16 + 2 * (3 * segments + segment)
      const offset = data.readUInt16BE(place)
      for (let code = start; code <= end && code < 0xffff; code++) {
        const glyph = offset ? data.readUInt16BE(place + offset + 2 * (code - start)) : code
        widths.set(code, advance((offset ? (glyph ? glyph + delta : 0) : code + delta) & 0xffff))
      }
    }
  }
  return widths
}
const known = new Map<string, Map<number, number>>()
export const getCharacterWidth = (letter: string, weight: number) => {
  const file = fontFile(weight)
  if (!known.has(file)) known.set(file, read(file))
  return known.get(file)!.get(letter.codePointAt(0)!) ?? (letter > '\u2e80' ? 1 : 0.55)
}
