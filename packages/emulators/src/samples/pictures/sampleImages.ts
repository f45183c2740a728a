import {drawEventScene, isEventMotif, type EventMotif} from './eventScenes.ts'
import {drawPortrait} from './samplePortraits.ts'
import {drawGroupIcon, drawGroupScene, type Motif, motifs} from './sampleScenes.ts'

/** Paths of the sample pictures, which the storage server draws on request. */

const folder = '/sample-images'

export const portraitPath = (look: string, seed: number) =>
  `${folder}/portrait/${look.replaceAll(' ', '-')}-${seed}.svg`

export const groupPicturePaths = (motif: Motif) => ({
  heroImageUrl: `${folder}/scene/${motif}.svg`,
  iconUrl: `${folder}/icon/${motif}.svg`,
})

export const eventPicturePath = (motif: EventMotif) => `${folder}/event/${motif}.svg`

/** The same picture as a PNG, which phones can save to their photos. */
export const eventPhotoPath = (motif: EventMotif) => `${folder}/event/${motif}.png`

/** The badge of paying members in groups that have no badge image. */
export const starPath = `${folder}/badge/star.png`

const star =
  '<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 120"><rect width="120" height="120" fill="#7237ff"/><path fill="#fff" d="M60 22l11.800 24 26.500 3.800-19.200 18.700 4.600 26.400L60 82.400 36.300 94.900l4.600-26.400-19.200-18.700L48.200 46z"/></svg>'

const isMotif = (name: string): name is Motif => name in motifs

export function drawSampleImage(path: string): string | null {
  const [, kind, name = ''] =
    /^\/sample-images\/(badge|event|icon|portrait|scene)\/([a-zA-Z0-9-]{1,40})\.(?:png|svg)$/.exec(
      path,
    ) ?? []
  if (kind === 'portrait') {
    const words = name.split('-')
    return drawPortrait(words.slice(0, -1).join(' '), Number(words.at(-1)) || 0)
  }
  if (kind === 'badge') return star
  if (kind === 'event') return isEventMotif(name) ? drawEventScene(name) : null
  if (!kind || !isMotif(name)) return null
  return kind === 'icon' ? drawGroupIcon(name) : drawGroupScene(name)
}
