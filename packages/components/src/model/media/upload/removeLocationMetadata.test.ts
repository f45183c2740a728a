import sharp from 'sharp'
import {removeLocationMetadata} from './removeLocationMetadata'

const inMemory = (bytes: Buffer) => ({
  read: async (at: number, length: number) => Uint8Array.from(bytes.subarray(at, at + length)),
  size: bytes.length,
  write: async (at: number, changed: Uint8Array) => void bytes.set(changed, at),
})

const gpsTags = {
  GPSLatitude: '35/1 40/1 5212/100',
  GPSLatitudeRef: 'N',
  GPSLongitude: '139/1 46/1 1/1',
}
const xmp =
  '<x:xmpmeta xmlns:x="adobe:ns:meta/"><a exif:GPSLatitude="35,41.2N" drone-dji:GpsLongtitude="+139.77"/></x:xmpmeta>'

const latitudeBytes = Buffer.from([0, 0, 20, 92, 0, 0, 0, 100])
const hasLocation = (photo: Buffer) =>
  photo.includes(latitudeBytes) || photo.includes(Buffer.from(latitudeBytes).swap32())

/** AVIF files are structured like HEIC, which sharp can't write. */
const takePhoto = (format: 'avif' | 'jpeg' | 'png' | 'webp') =>
  sharp({create: {background: 'teal', channels: 3, height: 20, width: 40}})
    .withExif({IFD0: {Model: 'Phone'}, IFD3: gpsTags})
    .withMetadata({orientation: 6})
    .withXmp(xmp)
    .toFormat(format)
    .toBuffer()

it.each(['avif', 'jpeg', 'png', 'webp'] as const)(
  'removes the location from a %s and keeps its orientation',
  async format => {
    const photo = await takePhoto(format)
    const before = await sharp(photo).metadata()
    expect(hasLocation(photo)).toBe(true)
    expect(await removeLocationMetadata(inMemory(photo), false)).toBe(true)
    expect(hasLocation(photo)).toBe(false)
    expect(photo.toString('latin1')).not.toMatch(/35,41.2N|139.77/)
    const after = await sharp(photo).metadata()
    expect(after.orientation).toBe(before.orientation)
    await expect(sharp(photo).raw().toBuffer()).resolves.toHaveLength(2400)
  },
)

it('removes the location from a further picture in a JPEG', async () => {
  const picture = await takePhoto('jpeg')
  const photo = Buffer.concat([picture, Buffer.alloc(300_000), picture])
  await removeLocationMetadata(inMemory(photo), false)
  expect(hasLocation(photo)).toBe(false)
})

it('reads only the metadata of a HEIC photo, so that the app stays responsive', async () => {
  const photo = await takePhoto('avif')
  const source = inMemory(Buffer.concat([photo, Buffer.alloc(1_000_000)]))
  const read = jest.spyOn(source, 'read')
  expect(await removeLocationMetadata(source, false)).toBe(true)
  expect(Math.max(...read.mock.calls.map(([, length]) => length))).toBeLessThan(10_000)
})

it('removes the location from a video without moving other data', async () => {
  const box = (name: string, content: string | Buffer) => {
    const head = Buffer.alloc(8, name)
    head.writeUInt32BE(8 + content.length)
    head.write(name, 4, 'latin1')
    return Buffer.concat([head, Buffer.from(content)])
  }
  const picture = box('mdat', '+35.6812+139.7671/')
  const locationBox = box('udta', box('\xa9xyz', '\0\x12\x15\xc7+35.6812+139.7671/'))
  const video = Buffer.concat([box('ftyp', 'isom'), picture, box('moov', locationBox)])
  expect(await removeLocationMetadata(inMemory(video), true)).toBe(true)
  expect(video.lastIndexOf('+00.0000+000.0000/')).toBeGreaterThan(0)
  expect(video.indexOf(picture)).toBe(12)
})
