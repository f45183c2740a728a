import {drawEventScene, isEventMotif, type EventMotif} from './eventScenes.ts'
import {drawPortrait} from './samplePortraits.ts'
import {drawGroupIcon, drawGroupScene, type Motif, motifs} from './sampleScenes.ts'

/** The sample world draws its own pictures, so that it needs no one else's. */

const folder = '/sample-images'

export const portraitPath = (look: string, seed: number) =>
  `${folder}/portrait/${look.replaceAll(' ', '-')}-${seed}.svg`

export const groupPicturePaths = (motif: Motif) => ({
  heroImageUrl: `${folder}/scene/${motif}.svg`,
  iconUrl: `${folder}/icon/${motif}.svg`,
})

export const eventPicturePath = (motif: EventMotif) => `${folder}/event/${motif}.svg`

/** The same as a photo, which a phone can keep. */
export const eventPhotoPath = (motif: EventMotif) => `${folder}/event/${motif}.png`

const isMotif = (name: string): name is Motif => name in motifs

export function drawSampleImage(path: string): string | null {
  const [, kind, name = ''] =
    /^\/sample-images\/(event|icon|portrait|scene)\/([a-zA-Z0-9-]{1,40})\.(?:png|svg)$/.exec(
      path,
    ) ?? []
  if (kind === 'portrait') {
    const words = name.split('-')
    return drawPortrait(words.slice(0, -1).join(' '), Number(words.at(-1)) || 0)
  }
  if (kind === 'event') return isEventMotif(name) ? drawEventScene(name) : null
  if (!kind || !isMotif(name)) return null
  return kind === 'icon' ? drawGroupIcon(name) : drawGroupScene(name)
}
