import {isRecordOf, isNumber, isNumericKey, isRecord, isText} from '../checks.ts'
import type {Check} from '../checks.ts'
import {readSize} from '../media/pictureSize.ts'
import type {Message} from './threads.ts'

/** Accepts records that have no other fields than these. Every field is optional. */
const hasOnlyFields =
  (fields: Readonly<Record<string, Check>>): Check =>
  value =>
    isRecord(value) &&
    Object.entries(value).every(
      ([field, fieldValue]) =>
        fieldValue === null ||
        fieldValue === undefined ||
        (Object.hasOwn(fields, field) && fields[field]?.(fieldValue)),
    )

export const isFlags = isRecordOf(value => value === true)

const isMedium = hasOnlyFields({
  contentType: isText,
  dimensionsHeight: isNumber,
  dimensionsWidth: isNumber,
  order: isNumber,
  storageProvider: isText,
  url: isText,
})

/**
 * Checks every field: clients render messages as they are, so one invalid message would break the chat for
 * everybody.
 */
export const isValidMessage = hasOnlyFields({
  content: isText,
  contentType: isText,
  // Ignored: the back end sets the time.
  createdAt: () => true,
  flags: isFlags,
  image: isText,
  imageHeight: isNumber,
  imageWidth: isNumber,
  media: value => isRecordOf(isMedium)(value) && !Object.keys(Object(value)).some(isNumericKey),
  mentions: isRecordOf(hasOnlyFields({fullName: isText})),
  ownerId: isText,
  replyToMessageId: isText,
  source: isText,
})

/** Replaces invalid picture sizes. */
export function withValidSizes(message: Message): Message {
  const {height: imageHeight, width: imageWidth} = readSize(message.imageHeight, message.imageWidth)
  const media = Object.entries(message.media ?? {}).map(([id, medium]) => {
    const {height, width} = readSize(medium.dimensionsHeight, medium.dimensionsWidth)
    return [id, {...medium, dimensionsHeight: height, dimensionsWidth: width}]
  })
  return {...message, imageHeight, imageWidth, media: Object.fromEntries(media)}
}
