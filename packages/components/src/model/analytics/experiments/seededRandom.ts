/**
 * A pseudorandom number in [0, 1) that depends only on the seed. Don't change it while experiments
 * run: installations would switch variants.
 */
export const seededRandom = (seed: string) => {
  let hash = 0x811c9dc5
  for (const character of seed) {
    hash = Math.imul(hash ^ (character.codePointAt(0) ?? 0), 0x01000193)
  }
  // Mixes the bits, because the hashes of similar seeds are similar.
  hash = Math.imul(hash ^ (hash >>> 16), 0x85ebca6b)
  hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35)
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32
}
