import {loadPicture} from '../media/loadPicture.ts'
import {drawPng, escapeSvgText} from '../pictures.ts'
import {readGroup} from '../records/groups.ts'
import {displayName, memberFields, readSettings} from '../records/people.ts'
import {inLanguage, readsJapanese} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import type {EventRecord} from './eventRecords.ts'

/** In pixels. Cards have the portrait format of stories by default. */
export const cardWidth = 1080
const storyHeight = 1920

const svg = (content: string, height = storyHeight) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${cardWidth} ${height}" font-family="Roboto, Noto Sans JP, sans-serif" text-anchor="middle" fill="#fff">${content}</svg>`

type TextLine = {size: number; text: string; weight?: number; y: number}

const line = ({size, text, weight = 400, y}: TextLine) =>
  `<text x="540" y="${y}" font-size="${size}" font-weight="${weight}">${escapeSvgText(text)}</text>`

/** Breaks a text into up to three lines. Japanese characters take the space of two. */
function* breakLines(text: string, letters: number) {
  const length = /[\u3040-\u9fff]/.test(text) ? letters / 2 : letters
  let rest = text
  for (let count = 0; rest && count < 3; count += 1) {
    const blank = rest.length > length ? rest.lastIndexOf(' ', length) : rest.length
    const end = blank > 0 ? blank : length
    yield count === 2 && rest.length > end ? `${rest.slice(0, end)}…` : rest.slice(0, end)
    rest = rest.slice(end).trim()
  }
}

const loadAsDataUrl = async (world: World, url: string | undefined) => {
  const picture = await loadPicture(world, url ?? '')
  return picture && `data:${picture.contentType};base64,${picture.bytes.toString('base64')}`
}

const roundPicture = (id: string, href: string | null, x: number, y: number, radius: number) =>
  href
    ? `<clipPath id="${id}"><circle cx="${x}" cy="${y}" r="${radius}"/></clipPath><circle cx="${x}" cy="${y}" r="${radius + 12}"/><image href="${href}" x="${x - radius}" y="${y - radius}" width="${2 * radius}" height="${2 * radius}" preserveAspectRatio="xMidYMid slice" clip-path="url(#${id})"/>`
    : ''

/** Draws the card that celebrates a member's first or tenth event. */
export async function drawMilestoneCard(
  world: World,
  event: EventRecord,
  {count, groupId, userId}: {count: number; groupId: string; userId: string},
) {
  const settings = readSettings(world.database, userId)
  const group = readGroup(world.database, groupId)
  const title = inLanguage(
    count === 1 ? ['First event!', '初参加！'] : [`${count} events!`, `参加${count}回！`],
    readsJapanese(world.database, userId),
  )
  const portrait = await loadAsDataUrl(world, memberFields(settings).profilePhotoUrl)
  const icon = await loadAsDataUrl(world, group?.iconUrl)
  const lines = [...breakLines(event.name ?? '', 24)].map((text, index) =>
    line({size: 58, text, weight: 600, y: 1400 + index * 72}),
  )
  return drawPng(
    svg(
      `<defs><linearGradient id="ground" x2="1" y2="1"><stop stop-color="#7237ff"/><stop offset="1" stop-color="#31c783"/></linearGradient></defs><rect width="${cardWidth}" height="${storyHeight}" fill="url(#ground)"/><g fill="none" stroke="#fff" stroke-width="5" opacity=".25"><circle cx="540" cy="760" r="410"/><circle cx="540" cy="760" r="490"/><circle cx="540" cy="760" r="570"/></g>${roundPicture('portrait', portrait, 540, 760, 300)}${line({size: 108, text: title, weight: 700, y: 240})}${line({size: 52, text: displayName(settings), y: 1220})}${lines.join('')}${roundPicture('icon', icon, 540, 1690, 52)}${line({size: 40, text: group?.communityName ?? '', y: 1830})}`,
    ),
    cardWidth,
  )
}

type PhotoCardOptions = {
  /** Lines below the event's name. */
  details?: readonly string[]
  height?: number
}

/** Draws a photo of an event with its name, for sharing. */
export async function drawPhotoCard(
  world: World,
  event: EventRecord,
  photoUrl: string,
  {details = [], height = storyHeight}: PhotoCardOptions = {},
) {
  const photo = await loadAsDataUrl(world, photoUrl)
  if (!photo) return null
  const group = event.communityId ? readGroup(world.database, event.communityId) : null
  const name = [...breakLines(event.name ?? '', 26)]
  const detailLines = details.flatMap(text => [...breakLines(text, 44)])
  // From the bottom up: the group, the details, the name.
  const detailsTop = height - 160 - (detailLines.length - 1) * 58
  const lines = [
    ...name.map((text, index) =>
      line({size: 64, text, weight: 700, y: detailsTop - 84 - (name.length - 1 - index) * 78}),
    ),
    ...detailLines.map((text, index) => line({size: 42, text, y: detailsTop + index * 58})),
  ]
  return drawPng(
    svg(
      `<defs><linearGradient id="shade" x2="0" y2="1"><stop offset="${details.length > 0 ? 0.45 : 0.6}" stop-opacity="0"/><stop offset="1" stop-opacity=".8"/></linearGradient></defs><image href="${photo}" width="${cardWidth}" height="${height}" preserveAspectRatio="xMidYMid slice"/><rect width="${cardWidth}" height="${height}" fill="url(#shade)"/>${lines.join('')}${line({size: 44, text: group?.communityName ?? '', y: height - 80})}`,
      height,
    ),
    cardWidth,
  )
}
