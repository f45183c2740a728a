import {isListOf, isNumber, isRecord, isText} from '../checks.ts'
import type {Check} from '../checks.ts'
import {readSize} from '../media/pictureSize.ts'
import type {Message} from './threads.ts'

/** Has no other fields than these; each may be missing. */
const isOf =
  (fields: Readonly<Record<string, Check>>): Check =>
  value =>
    isRecord(value) &&
    Object.entries(value).every(
      ([field, held]) =>
        held === null ||
        held === undefined ||
        (Object.hasOwn(fields, field) && fields[field]?.(held)),
    )

export const isFlags = isListOf(value => value === true)

const isMedium = isOf({
  contentType: isText,
  dimensionsHeight: isNumber,
  dimensionsWidth: isNumber,
  order: isNumber,
  storageProvider: isText,
  url: isText,
})

/** Everybody's screens draw a message as it is: one unknown thing in it would close the chat for all. */
export const isValidMessage = isOf({
  content: isText,
  contentType: isText,
  // The back end's own time counts.
  createdAt: () => true,
  flags: isFlags,
  image: isText,
  imageHeight: isNumber,
  imageWidth: isNumber,
  media: isListOf(isMedium),
  mentions: isListOf(isOf({fullName: isText})),
  ownerId: isText,
  replyToMessageId: isText,
  source: isText,
})

/** The message with the sizes that its pictures can have. */
export function withValidSizes(message: Message): Message {
  const {height: imageHeight, width: imageWidth} = readSize(message.imageHeight, message.imageWidth)
  const media = Object.entries(message.media ?? {}).map(([id, medium]) => {
    const {height, width} = readSize(medium.dimensionsHeight, medium.dimensionsWidth)
    return [id, {...medium, dimensionsHeight: height, dimensionsWidth: width}]
  })
  return {...message, imageHeight, imageWidth, media: Object.fromEntries(media)}
}
