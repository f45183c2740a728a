import {isText} from '../checks.ts'
import {resizePicture} from '../pictures.ts'
import type {StoredFile, World} from '../World.ts'
import {readSize} from './pictureSize.ts'
import {downloadUrl, findFile, type NewFile, storeFile} from './storedFiles.ts'

export type Rendition = {
  contentType: string
  dimensionsHeight: number
  dimensionsWidth: number
  url: string
}
type Size = {height: number; width: number}

/** Maximum length of the longer side in pixels, for screens with up to three pixels per point. */
const maxSides = {imageHighRes: 2000, imageLowRes: 400, imageMediumRes: 1200}

/** HEIC can't be resized here, and a resized GIF would lose its animation. All sizes use the original. */
const unresizableTypes = /^image\/(gif|heic)$/

const toRendition = (world: World, file: StoredFile, {height, width}: Size): Rendition => ({
  contentType: file.contentType,
  dimensionsHeight: height,
  dimensionsWidth: width,
  url: downloadUrl(world, file),
})

const fitIntoSquare = ({height, width}: Size, side: number): Size => {
  const scale = Math.min(1, side / Math.max(height, width, 1))
  return {height: Math.round(height * scale), width: Math.round(width * scale)}
}

/**
 * If a file is published twice, keeps the first copy, because records contain its URL. Replaces files of other
 * users, who can write to the same folder.
 */
const storeOnce = (world: World, file: NewFile) => {
  const existing = findFile(world, file.bucket, file.name)
  return existing?.ownerId === file.ownerId ? existing : storeFile(world, file)
}

/** Returns the original picture and smaller copies, which are stored beside it. */
export async function makeRenditions(world: World, file: StoredFile, size: Size) {
  const original = toRendition(world, file, size)
  const smaller = async (name: string, side: number): Promise<Rendition> => {
    if (unresizableTypes.test(file.contentType)) return original
    const picture = await resizePicture(file.bytes, {height: side, quality: 80, width: side})
    const {bucket, ownerId} = file
    const extra = {cacheControl: 'public, max-age=604800, immutable'}
    const copy = {...picture, bucket, extra, name: `${file.name}.${name}`, ownerId}
    return toRendition(world, storeOnce(world, copy), fitIntoSquare(size, side))
  }
  const pairs = Object.entries(maxSides).map(async ([name, side]) => [
    name,
    await smaller(name, side).catch(() => original),
  ])
  return {...Object.fromEntries(await Promise.all(pairs)), imageOriginalRes: original} as Record<
    keyof typeof maxSides | 'imageOriginalRes',
    Rendition
  >
}

/** Returns the record of an uploaded photo or video. */
export async function buildMediaRecord(world: World, file: StoredFile, size: Size) {
  return file.contentType.startsWith('video')
    ? {video: toRendition(world, file, size)}
    : makeRenditions(world, file, size)
}

/** Stores a video's thumbnail as a file beside it. */
export function storeThumbnail(world: World, video: StoredFile, still: Record<string, unknown>) {
  const [, contentType, data] =
    /^data:(image\/[a-z]+);base64,(.+)$/s.exec(isText(still.url) ? still.url : '') ?? []
  if (!contentType || !data) return null
  const {bucket, ownerId} = video
  const bytes = Buffer.from(data, 'base64')
  const name = `${video.name}.still`
  const size = readSize(still.dimensionsHeight, still.dimensionsWidth)
  return toRendition(world, storeOnce(world, {bucket, bytes, contentType, name, ownerId}), size)
}

/** Lists a file and its smaller copies, but no files of other users. */
export const filesOf = (
  world: World,
  {bucket, name, ownerId}: Pick<StoredFile, 'bucket' | 'name' | 'ownerId'>,
) =>
  [...world.files.values()].filter(
    file =>
      file.bucket === bucket &&
      file.ownerId === ownerId &&
      (file.name === name || file.name.startsWith(`${name}.`)),
  )
