export type Picture = {bytes: Buffer; contentType: string}

/** Loaded at the first picture: the back end starts many times a day and draws seldom. */
const openImage = async (source: Buffer) => {
  const {default: sharp} = await import('sharp')
  return sharp(source)
}

/** Draws an SVG, `width` pixels wide. Texts that people wrote go through `svgText` first. */
export async function drawPng(svg: string, width: number): Promise<Picture> {
  const picture = await openImage(Buffer.from(svg))
  return {bytes: await picture.resize({width}).png().toBuffer(), contentType: 'image/png'}
}

/** One picture that moves, a frame for each SVG. */
export async function drawGif(frames: readonly string[]): Promise<Picture> {
  const {default: sharp} = await import('sharp')
  const pictures = frames.map(svg => Buffer.from(svg))
  const moving = sharp(pictures, {join: {animated: true}}).gif({delay: 90, loop: 0})
  return {bytes: await moving.toBuffer(), contentType: 'image/gif'}
}

/** Makes a photo fit into the given size, upright and never larger than it is. */
export async function resizePicture(
  source: Buffer,
  {quality, ...size}: {height?: number; quality?: number; width?: number},
): Promise<Picture> {
  const picture = await openImage(source)
  // A drawing that calls itself a photo can take as long to draw as its maker likes.
  if ((await picture.metadata()).format === 'svg') throw new Error('This is no photo')
  const {data, info} = await picture
    .autoOrient()
    .resize({...size, fit: 'inside', withoutEnlargement: true})
    .jpeg({force: false, quality})
    .toBuffer({resolveWithObject: true})
  return {bytes: data, contentType: `image/${info.format}`}
}

/** Lets a text stand in an SVG, whatever it holds. */
export const svgText = (text: string) =>
  text.replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`)
