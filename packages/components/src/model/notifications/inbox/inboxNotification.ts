import type {NotificationType} from '../NotificationType'

/** One thing that happened, told to one person. */
export type InboxNotification = {
  /** Markdown */
  body?: string
  /** A path of the app. */
  deepLink?: string
  experimentOverrides?: {imageUri?: string}
  imageAlt?: string
  imageUri?: string
  lastModifiedAt?: number
  /** Above 0: read. */
  lastReadAt?: number
  /** The message that it quotes. */
  messageId?: string
  /** Older code can't open it. */
  minCodeVersion?: number
  mode?: string
  /** Whose doing it tells of. */
  senderId?: string
  title?: string
  type?: NotificationType
  /** Shows this person's face instead of a picture. */
  userId?: string
}
