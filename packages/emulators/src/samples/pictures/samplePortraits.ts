/** Portraits of the sample users, as SVG. */

const hairColours = {
  black: '#2b2430',
  blond: '#e3b864',
  brown: '#6b4230',
  grey: '#a9a7ad',
  red: '#b4532f',
}
const skinColours = {
  brown: '#8a5a3c',
  dark: '#74492f',
  fair: '#f6cfb4',
  olive: '#d9a27a',
  tan: '#e8b78f',
}
const backgrounds = ['#ffd9c7', '#cfe8e3', '#d9d4f7', '#fbe6a9', '#c9def7', '#f7cfdc', '#d8ecc4']
const clothes = ['#3d6f8e', '#e2725b', '#5a4fcf', '#2f8f74', '#d99a2b', '#8c4a74', '#44505e']

type HairStyle = {behind?: string; inFront: string}

const cap = 'M61 96C54 38 146 38 139 96C134 76 122 68 100 68C78 68 66 76 61 96Z'
const fringe = 'M62 98C54 36 146 36 138 98C136 80 124 66 106 64C100 76 74 78 62 98Z'

const hairStyles: Record<string, HairStyle> = {
  bald: {inFront: ''},
  bob: {behind: 'M56 92C48 26 152 26 144 92L148 136Q100 152 52 136Z', inFront: fringe},
  bun: {behind: 'M78 40a22 22 0 1 0 44 0a22 22 0 1 0-44 0', inFront: cap},
  curls: {
    behind:
      'M44 92a20 20 0 0 1 8-36a22 22 0 0 1 30-24a24 24 0 0 1 38 0a22 22 0 0 1 30 24a20 20 0 0 1 6 36a18 18 0 0 1-12 30H56a18 18 0 0 1-12-30Z',
    inFront: 'M62 92C54 40 146 40 138 92C128 76 116 72 100 72C84 72 72 76 62 92Z',
  },
  long: {behind: 'M56 92C48 26 152 26 144 92L156 186H44Z', inFront: fringe},
  short: {inFront: cap},
  swept: {
    inFront:
      'M60 98C52 62 62 40 96 38C126 30 150 52 140 98C136 84 130 76 122 72C104 78 78 70 70 74C64 80 62 88 60 98Z',
  },
}

const pick = (choices: readonly string[], seed: number) => choices[seed % choices.length] ?? ''

/** `look` consists of hair style, hair colour and skin colour, such as "bun black tan". */
export function drawPortrait(look: string, seed: number) {
  const [style = '', hairName = '', skinName = ''] = look.split(' ')
  const hairStyle = hairStyles[style] ?? hairStyles.short
  const hair = hairColours[hairName as keyof typeof hairColours] ?? hairColours.brown
  const skin = skinColours[skinName as keyof typeof skinColours] ?? skinColours.tan
  const line = '#2a1d1d'
  const glasses =
    seed % 5 === 3
      ? `<g fill="none" stroke="${line}" stroke-width="3"><circle cx="85" cy="99" r="12"/><circle cx="115" cy="99" r="12"/><path d="M97 98h6"/></g>`
      : ''
  const beard =
    style === 'bald' || (style === 'swept' && seed % 2 === 0)
      ? `<path d="M65 104C66 148 134 148 135 104C128 116 116 112 100 112C84 112 72 116 65 104Z" fill="${style === 'bald' ? hairColours.black : hair}"/>`
      : ''
  // Every fourth photo is in portrait format.
  const top = seed % 4 === 1 ? -60 : 0
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 ${top} 200 ${200 - top}"><rect y="${top}" width="200" height="${200 - top}" fill="${pick(backgrounds, seed)}"/><path d="${hairStyle?.behind ?? ''}" fill="${hair}"/><path d="M22 210C22 164 58 150 100 150S178 164 178 210Z" fill="${pick(clothes, seed * 3 + 1)}"/><path d="M84 120h32v30c0 18-32 18-32 0Z" fill="${skin}"/><path d="M84 132c10 10 22 10 32 0v6c-10 10-22 10-32 0Z" opacity=".15"/><circle cx="64" cy="100" r="8" fill="${skin}"/><circle cx="136" cy="100" r="8" fill="${skin}"/><path d="M64 92C64 50 136 50 136 92C136 124 120 140 100 140S64 124 64 92Z" fill="${skin}"/>${beard}<path d="${hairStyle?.inFront ?? ''}" fill="${hair}"/><circle cx="85" cy="99" r="3.6" fill="${line}"/><circle cx="115" cy="99" r="3.6" fill="${line}"/><path d="M88 119q12 ${8 + (seed % 4)} 24 0" fill="none" stroke="${beard ? '#fff' : line}" stroke-linecap="round" stroke-width="3.4"/>${glasses}</svg>`
}
