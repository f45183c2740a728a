import {loadPicture} from '../media/loadPicture.ts'
import {drawPng, drawText} from '../pictures.ts'
import {readGroup} from '../records/groups.ts'
import {displayName, memberFields, readSettings} from '../records/people.ts'
import {inLanguage, readsJapanese} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import type {EventRecord} from './eventRecords.ts'

/** In pixels. Cards have the portrait format of stories by default. */
export const cardWidth = 1080
const storyHeight = 1920

const svg = (content: string, height = storyHeight) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${cardWidth} ${height}" fill="#fff">${content}</svg>`

/** Cuts a text that would fill more than three lines. Japanese characters take the space of two. */
const shorten = (text: string, lettersPerLine: number) => {
  const letters = Array.from(new Intl.Segmenter().segment(text), ({segment}) => segment)
  const length = 3 * (/[\u3040-\u9fff]/.test(text) ? lettersPerLine / 2 : lettersPerLine)
  return letters.length > length ? `${letters.slice(0, length).join('').trim()}…` : text
}

type Texts = Parameters<typeof drawText>[0]

/** Draws centered lines. `topOf` receives their height. */
const placeText = async (lines: Texts, topOf: (height: number) => number) => {
  const shownLines = lines.filter(({text}) => text.trim() !== '')
  if (shownLines.length === 0) return ''
  const {bytes, height, width} = await drawText(shownLines, cardWidth - 80)
  return `<image href="data:image/png;base64,${bytes.toString('base64')}" x="${(cardWidth - width) / 2}" y="${topOf(height)}" width="${width}" height="${height}"/>`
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
  const texts = await Promise.all([
    placeText([{size: 108, text: title, weight: 700}], height => 200 - height / 2),
    placeText([{size: 52, text: displayName(settings)}], height => 1205 - height / 2),
    placeText(
      [{size: 58, text: shorten(event.name ?? '', 24), weight: 600}],
      height => 1450 - height / 2,
    ),
    placeText([{size: 40, text: group?.communityName ?? ''}], height => 1815 - height / 2),
  ])
  return drawPng(
    svg(
      `<defs><linearGradient id="ground" x2="1" y2="1"><stop stop-color="#7237ff"/><stop offset="1" stop-color="#31c783"/></linearGradient></defs><rect width="${cardWidth}" height="${storyHeight}" fill="url(#ground)"/><g fill="none" stroke="#fff" stroke-width="5" opacity=".25"><circle cx="540" cy="760" r="410"/><circle cx="540" cy="760" r="490"/><circle cx="540" cy="760" r="570"/></g>${roundPicture('portrait', portrait, 540, 760, 300)}${texts.join('')}${roundPicture('icon', icon, 540, 1690, 52)}`,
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
  const text = await placeText(
    [
      {size: 64, text: shorten(event.name ?? '', 26), weight: 700},
      ...details.map(detail => ({size: 42, text: shorten(detail, 44)})),
      {size: 44, text: group?.communityName ?? ''},
    ],
    textHeight => height - 80 - textHeight,
  )
  return drawPng(
    svg(
      `<defs><linearGradient id="shade" x2="0" y2="1"><stop offset="${details.length > 0 ? 0.3 : 0.6}" stop-opacity="0"/><stop offset="1" stop-opacity=".8"/></linearGradient></defs><image href="${photo}" width="${cardWidth}" height="${height}" preserveAspectRatio="xMidYMid slice"/><rect width="${cardWidth}" height="${height}" fill="url(#shade)"/>${text}`,
      height,
    ),
    cardWidth,
  )
}
