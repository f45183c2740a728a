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
/** Widths by character code, relative to the font size. Reads the TrueType tables head, hhea, hmtx and cmap. */
const readWidths = (file: string) => {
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
    // Format 4 maps ranges of characters to glyphs.
    if (data.readUInt16BE(at) !== 4) continue
    const segments = data.readUInt16BE(at + 6) / 2
    for (let segment = 0; segment < segments; segment++) {
      const end = data.readUInt16BE(at + 14 + 2 * segment)
      const start = data.readUInt16BE(at + 16 + 2 * (segments + segment))
      const delta = data.readUInt16BE(at + 16 + 2 * (2 * segments + segment))
      const offsetAt = at + 16 + 2 * (3 * segments + segment)
      const offset = data.readUInt16BE(offsetAt)
      for (let code = start; code <= end && code < 0xffff; code++) {
        const glyph = offset ? data.readUInt16BE(offsetAt + offset + 2 * (code - start)) : code
        widths.set(code, advance((offset ? (glyph ? glyph + delta : 0) : code + delta) & 0xffff))
      }
    }
  }
  return widths
}
const widthsByFile = new Map<string, Map<number, number>>()
export const getCharacterWidth = (letter: string, weight: number) => {
  const file = fontFile(weight)
  if (!widthsByFile.has(file)) widthsByFile.set(file, readWidths(file))
  // Roboto lacks some characters. From U+2E80 on, they are mostly Chinese or Japanese, and as wide as high.
  return widthsByFile.get(file)!.get(letter.codePointAt(0)!) ?? (letter > '\u2e80' ? 1 : 0.55)
}
