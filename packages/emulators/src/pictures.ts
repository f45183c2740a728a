export type Picture = {bytes: Buffer; contentType: string}

/** Imports sharp on first use, to keep the start fast. */
const openImage = async (source: Buffer) => {
  const {default: sharp} = await import('sharp')
  return sharp(source)
}

/** Converts an SVG to a PNG that is `width` pixels wide. Escape texts from users with `escapeSvgText` first. */
export async function drawPng(svg: string, width: number): Promise<Picture> {
  const picture = await openImage(Buffer.from(svg))
  return {bytes: await picture.resize({width}).png().toBuffer(), contentType: 'image/png'}
}

type TextLine = {size: number; text: string; weight?: number}

/**
 * Draws white lines below each other, and breaks those that are wider than `width`. Emoji have colours, unlike
 * those in texts of an SVG.
 */
export async function drawText(lines: readonly TextLine[], width: number) {
  const {default: sharp} = await import('sharp')
  const spans = lines.map(
    ({size, text, weight = 400}) =>
      `<span color="#fff" line_height="1.2" size="${size}pt" weight="${weight}">${escapeSvgText(text)}</span>`,
  )
  const text = sharp({
    text: {
      align: 'centre',
      // A point is a pixel.
      dpi: 72,
      font: 'Roboto, Noto Sans JP, sans-serif',
      rgba: true,
      text: spans.join('\n'),
      width,
      wrap: 'word-char',
    },
  })
  const {data, info} = await text.png().toBuffer({resolveWithObject: true})
  return {bytes: data, height: info.height, width: info.width}
}

/** Creates an animated GIF with one frame per SVG. */
export async function drawGif(frames: readonly string[]): Promise<Picture> {
  const {default: sharp} = await import('sharp')
  const pictures = frames.map(svg => Buffer.from(svg))
  const animation = sharp(pictures, {join: {animated: true}}).gif({delay: 90, loop: 0})
  return {bytes: await animation.toBuffer(), contentType: 'image/gif'}
}

/** Fits a photo into the given size and applies its EXIF orientation. Never enlarges it. */
export async function resizePicture(
  source: Buffer,
  {quality, ...size}: {height?: number; quality?: number; width?: number},
): Promise<Picture> {
  const picture = await openImage(source)
  // An SVG uploaded as a photo could be made to take very long to render.
  if ((await picture.metadata()).format === 'svg')
    throw new Error('SVG images are not accepted as photos')
  const {data, info} = await picture
    .autoOrient()
    .resize({...size, fit: 'inside', withoutEnlargement: true})
    // Sets the quality of JPEGs. Other formats stay as they are.
    .jpeg({force: false, quality})
    .toBuffer({resolveWithObject: true})
  return {bytes: data, contentType: `image/${info.format}`}
}

/** Escapes a text for use in an SVG. XML has no control characters. */
export const escapeSvgText = (text: string) =>
  text
    .replace(/[\p{Cc}\p{Cs}\ufffe\uffff]/gu, ' ')
    .replace(/[&<>"']/g, sign => `&#${sign.charCodeAt(0)};`)
