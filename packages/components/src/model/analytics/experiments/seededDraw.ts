/**
 * A number from 0 up to 1 that depends on the text alone. Running experiments rest on it: a change
 * would move installations to other variants.
 */
export const seededDraw = (seed: string) => {
  let hash = 0x811c9dc5
  for (const character of seed) {
    hash = Math.imul(hash ^ (character.codePointAt(0) ?? 0), 0x01000193)
  }
  // Similar seeds lie far apart only after their bits are mixed.
  hash = Math.imul(hash ^ (hash >>> 16), 0x85ebca6b)
  hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35)
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32
}
