/** Small pictures drawn from a number, so that the sample world needs no one else's. */

const palettes = [
  ['#264653', '#2a9d8f', '#e9c46a', '#f4a261'],
  ['#1d3557', '#457b9d', '#a8dadc', '#f1faee'],
  ['#3d405b', '#81b29a', '#f2cc8f', '#e07a5f'],
  ['#335c67', '#99a88c', '#fff3b0', '#e09f3e'],
  ['#5f0f40', '#9a4c95', '#fb8b24', '#ffd6a5'],
] as const

const pick = <Item>(items: readonly Item[], seed: number): Item | undefined =>
  items[seed % items.length]

const drawPortrait = (seed: number) => {
  const [dark, middle, light, face] = pick(palettes, seed) ?? palettes[0]
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 200 200"><rect width="200" height="200" fill="${light}"/><ellipse cx="100" cy="205" rx="72" ry="62" fill="${middle}"/><rect x="84" y="118" width="32" height="40" rx="14" fill="${face}"/><circle cx="100" cy="${76 - (seed % 5)}" r="46" fill="${dark}"/><ellipse cx="100" cy="94" rx="34" ry="40" fill="${face}"/></svg>`
}

const drawScene = (seed: number) => {
  const [dark, middle, light, sun] = pick(palettes, seed) ?? palettes[0]
  const ridge = 300 + ((seed * 37) % 60)
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 800 600"><rect width="800" height="600" fill="${light}"/><circle cx="${200 + ((seed * 131) % 400)}" cy="190" r="72" fill="${sun}"/><path d="M0 ${ridge}Q200 ${ridge - 110} 400 ${ridge}T800 ${ridge - 40}V600H0Z" fill="${middle}"/><path d="M0 ${ridge + 130}Q240 ${ridge + 20} 480 ${ridge + 110}T800 ${ridge + 90}V600H0Z" fill="${dark}"/></svg>`
}

const drawIcon = (seed: number) => {
  const [dark, middle, , sun] = pick(palettes, seed) ?? palettes[0]
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120"><rect width="120" height="120" fill="${dark}"/><circle cx="60" cy="60" r="36" fill="${sun}"/><path d="M24 76Q60 44 96 76V96H24Z" fill="${middle}"/></svg>`
}

const drawings = {icon: drawIcon, portrait: drawPortrait, scene: drawScene}

export const sampleImagePath = (kind: keyof typeof drawings, seed: number) =>
  `/sample-images/${kind}-${seed}.svg`

export function drawSampleImage(path: string): string | null {
  const [, kind, seed] = /^\/sample-images\/(icon|portrait|scene)-(\d{1,4})\.svg$/.exec(path) ?? []
  return kind && seed ? drawings[kind as keyof typeof drawings](Number(seed)) : null
}
