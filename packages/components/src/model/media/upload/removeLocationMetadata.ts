/** Access to parts of a file, because picked files can exceed a phone's memory. */
type Source = {
  read: (at: number, length: number) => Promise<Uint8Array>
  size: number
  write: (at: number, bytes: Uint8Array) => Promise<void>
}

const ascii = (text: string) => [...text].map(sign => sign.charCodeAt(0))

function* findAll(bytes: Uint8Array, wanted: readonly number[]) {
  const [first = 0] = wanted
  for (let at = bytes.indexOf(first); at >= 0; at = bytes.indexOf(first, at + 1)) {
    if (wanted.every((byte, index) => bytes[at + index] === byte)) yield at
  }
}

const gpsDirectory = 0x8825
const entrySize = 12
/** The size in bytes of each TIFF value type, by the type's number. */
const typeSizes = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8]
const tiffHeaders = [
  {isLittle: true, mark: [0x49, 0x49, 0x2a, 0]},
  {isLittle: false, mark: [0x4d, 0x4d, 0, 0x2a]},
]

/** Clears the GPS directory of a photo's EXIF data. Keeps other fields such as the orientation. */
function clearExifGps(bytes: Uint8Array, start: number, isLittle: boolean) {
  const view = new DataView(bytes.buffer, bytes.byteOffset + start, bytes.length - start)
  const has = (at: number, length: number) => at + length <= view.byteLength
  const entriesOf = (directory: number) => {
    const count = has(directory, 2) ? view.getUint16(directory, isLittle) : 0
    const entries = Array.from({length: count}, (_, index) => directory + 2 + index * entrySize)
    return entries.filter(entry => has(entry, entrySize))
  }
  const pointer = entriesOf(view.getUint32(4, isLittle)).find(
    entry => view.getUint16(entry, isLittle) === gpsDirectory,
  )
  if (pointer === undefined) return false
  const directory = view.getUint32(pointer + 8, isLittle)
  const entries = entriesOf(directory)
  if (entries.length === 0) return false
  for (const entry of entries) {
    const size =
      (typeSizes[view.getUint16(entry + 2, isLittle)] ?? 1) * view.getUint32(entry + 4, isLittle)
    const value = start + view.getUint32(entry + 8, isLittle)
    if (size > 4) bytes.fill(0, value, value + size)
    bytes.fill(0, start + entry, start + entry + entrySize)
  }
  bytes.fill(0, start + directory, start + directory + 2)
  return true
}

const isDigit = (byte = 0) => byte >= 0x30 && byte <= 0x39

/** Replaces the digits of a value with zeros, so that the file keeps its layout. */
function clearDigits(bytes: Uint8Array, start: number, isEnd: (byte: number) => boolean) {
  let at = start
  for (; at < bytes.length && !isEnd(bytes[at] ?? 0); at += 1)
    if (isDigit(bytes[at])) bytes[at] = 0x30
  return at
}

/**
 * Clears GPS values in XMP data: GPSLatitude="35,41.2N" or <…GPSLatitude>35,41.2N</…>. DJI's drones write
 * GpsLatitude, and GpsLongitude or GpsLongtitude.
 */
function clearXmpGps(bytes: Uint8Array) {
  let isFound = false
  for (const name of ['GPSLatitude', 'GPSLongitude', 'GpsLatitude', 'GpsLong']) {
    for (const at of findAll(bytes, ascii(name))) {
      let quotes = 0
      clearDigits(bytes, at, byte => {
        if (byte === 0x22 || byte === 0x27) quotes += 1
        return byte === 0x3c || quotes === 2
      })
      isFound = true
    }
  }
  return isFound
}

const videoLocation = /^[+-]\d\d\.\d+[+-]\d{3}\.\d+/

/** Clears the location in a video's metadata: "+35.6812+139.7671/", or numbers after "loci". */
function clearVideoLocation(bytes: Uint8Array) {
  let isFound = false
  for (const sign of ['+', '-']) {
    for (const at of findAll(bytes, ascii(sign))) {
      if (!videoLocation.test(String.fromCharCode(...bytes.subarray(at, at + 30)))) continue
      clearDigits(bytes, at, byte => !isDigit(byte) && !ascii('+-.').includes(byte))
      isFound = true
    }
  }
  for (const at of findAll(bytes, ascii('loci'))) {
    if (at < 4) continue
    const size = new DataView(bytes.buffer, bytes.byteOffset + at - 4).getUint32(0)
    bytes.fill(0, at + 4, at - 4 + Math.min(size, 1000))
    isFound = true
  }
  return isFound
}

function clearPhotoLocation(bytes: Uint8Array) {
  let isFound = clearXmpGps(bytes)
  for (const {isLittle, mark} of tiffHeaders) {
    for (const at of findAll(bytes, mark)) isFound = clearExifGps(bytes, at, isLittle) || isFound
  }
  return isFound
}

/** Finds the top-level boxes of an MP4 file that contain metadata. */
async function findMetadataBoxes({read, size}: Source) {
  const found: {at: number; length: number}[] = []
  for (let at = 0; at + 16 <= size;) {
    const head = await read(at, 16)
    const view = new DataView(head.buffer, head.byteOffset)
    const short = view.getUint32(0)
    // 1: a 64-bit length follows the name. 0: the box extends to the end of the file.
    const length = short === 1 ? Number(view.getBigUint64(8)) : short || size - at
    const name = String.fromCharCode(...head.subarray(4, 8))
    if (length < 8) break
    if (['meta', 'moov', 'udta'].includes(name)) found.push({at, length})
    at += length
  }
  return found
}

/** Small enough for a phone to search without a noticeable pause. */
const searchedLength = 2 ** 18

/**
 * Finds the segments of a JPEG that contain EXIF or XMP data. Searches the whole file: some cameras
 * append further pictures with their own metadata.
 */
async function findJpegMetadata({read, size}: Source) {
  const found: {at: number; length: number}[] = []
  for (let start = 0; start < size; start += searchedLength) {
    const bytes = await read(start, searchedLength + 3)
    // Compressed picture data never contains this marker.
    for (const at of findAll(bytes, [0xff, 0xe1])) {
      const [high = 0, low = 0] = bytes.subarray(at + 2, at + 4)
      if (at < searchedLength) found.push({at: start + at, length: 2 + 256 * high + low})
    }
  }
  return found
}

/** Reads the positions of all items of a HEIC photo from its "iloc" box, which starts at `start`. */
function readItemPositions(view: DataView, start: number) {
  let at = start + 4
  const read = (size: number) => {
    at += size
    if (size === 8) return Number(view.getBigUint64(at - 8))
    if (size === 4) return view.getUint32(at - 4)
    return size === 2 ? view.getUint16(at - 2) : 0
  }
  const version = view.getUint8(start)
  const sizes = read(2)
  const [offsetSize, lengthSize, baseSize, indexSize] = [12, 8, 4, 0].map(
    bit => (sizes >> bit) & 15,
  )
  const idSize = version < 2 ? 2 : 4
  const positions: {at: number; id: number; length: number}[] = []
  for (let count = read(idSize); count > 0; count -= 1) {
    const id = read(idSize)
    read(version > 0 ? 4 : 2)
    const base = read(baseSize ?? 0)
    for (let extents = read(2); extents > 0; extents -= 1) {
      if (version > 0) read(indexSize ?? 0)
      positions.push({at: base + read(offsetSize ?? 0), id, length: read(lengthSize ?? 0)})
    }
  }
  return positions
}

/** Finds the EXIF and XMP data of a HEIC photo. */
async function findHeicMetadata(source: Source) {
  const boxes = await findMetadataBoxes(source)
  const [meta] = boxes
  if (!meta) return []
  const bytes = await source.read(meta.at, meta.length)
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.length)
  const ids = new Set<number>()
  // An entry contains its version, the item's id, two other bytes and the item's type.
  for (const entry of findAll(bytes, ascii('infe'))) {
    const isShort = view.getUint8(entry + 4) < 3
    const type = entry + (isShort ? 12 : 14)
    const isMetadata = /Exif|mime/.test(String.fromCharCode(...bytes.subarray(type, type + 4)))
    if (isMetadata) ids.add(isShort ? view.getUint16(entry + 8) : view.getUint32(entry + 8))
  }
  const [positions = -1] = findAll(bytes, ascii('iloc'))
  if (positions < 0) return []
  const items = readItemPositions(view, positions + 4).filter(({id}) => ids.has(id))
  return items.length > 0 ? [...boxes, ...items] : []
}

async function findPhotoMetadata(source: Source) {
  const start = await source.read(0, 8)
  if (start[0] === 0xff && start[1] === 0xd8) return findJpegMetadata(source)
  const isHeic = String.fromCharCode(...start.subarray(4)) === 'ftyp'
  const parts = isHeic ? await findHeicMetadata(source).catch(() => []) : []
  return parts.length > 0 ? parts : [{at: 0, length: source.size}]
}

/** Removes the location from a photo or video without moving other data. Returns whether it had one. */
export async function removeLocationMetadata(source: Source, isVideo: boolean): Promise<boolean> {
  const parts = await (isVideo ? findMetadataBoxes(source) : findPhotoMetadata(source))
  let isFound = false
  for (const {at, length} of parts) {
    const bytes = await source.read(at, length)
    if (!(isVideo ? clearVideoLocation(bytes) : clearPhotoLocation(bytes))) continue
    await source.write(at, bytes)
    isFound = true
  }
  return isFound
}
