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

/** Pixels on the longer side; screens ask for sizes in points, and phones show three to a point. */
const sides = {imageHighRes: 2000, imageLowRes: 400, imageMediumRes: 1200}

/** What can't be made smaller, or would stand still, serves in every size. */
const staysAsItIs = /^image\/(gif|heic)$/

const describe = (world: World, file: StoredFile, {height, width}: Size): Rendition => ({
  contentType: file.contentType,
  dimensionsHeight: height,
  dimensionsWidth: width,
  url: downloadUrl(world, file),
})

const fit = ({height, width}: Size, side: number): Size => {
  const scale = Math.min(1, side / Math.max(height, width, 1))
  return {height: Math.round(height * scale), width: Math.round(width * scale)}
}

/** A medium may be told of twice: its record holds the address of the first copy. */
const storeOnce = (world: World, file: NewFile) =>
  findFile(world, file.bucket, file.name) ?? storeFile(world, file)

/** The pictures of a medium's record: the photo as it came, and smaller ones beside it. */
export async function makeRenditions(world: World, file: StoredFile, size: Size) {
  const original = describe(world, file, size)
  const smaller = async (name: string, side: number): Promise<Rendition> => {
    if (staysAsItIs.test(file.contentType)) return original
    const picture = await resizePicture(file.bytes, {height: side, quality: 80, width: side})
    const {bucket, ownerId} = file
    const extra = {cacheControl: 'public, max-age=604800, immutable'}
    const copy = {...picture, bucket, extra, name: `${file.name}.${name}`, ownerId}
    return describe(world, storeOnce(world, copy), fit(size, side))
  }
  const pairs = Object.entries(sides).map(async ([name, side]) => [
    name,
    await smaller(name, side).catch(() => original),
  ])
  return {...Object.fromEntries(await Promise.all(pairs)), imageOriginalRes: original} as Record<
    keyof typeof sides | 'imageOriginalRes',
    Rendition
  >
}

/** The record of a stored photo or video. */
export async function describeMedia(world: World, file: StoredFile, size: Size) {
  return file.contentType.startsWith('video')
    ? {video: describe(world, file, size)}
    : makeRenditions(world, file, size)
}

/** The still that comes with a video, as a file beside it. */
export function describeStill(world: World, video: StoredFile, still: Record<string, unknown>) {
  const [, contentType, data] =
    /^data:(image\/[a-z]+);base64,(.+)$/s.exec(isText(still.url) ? still.url : '') ?? []
  if (!contentType || !data) return null
  const {bucket, ownerId} = video
  const bytes = Buffer.from(data, 'base64')
  const name = `${video.name}.still`
  const size = readSize(still.dimensionsHeight, still.dimensionsWidth)
  return describe(world, storeOnce(world, {bucket, bytes, contentType, name, ownerId}), size)
}

/** A medium's files go with it, the smaller copies too; nobody's with another's of a like name. */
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
