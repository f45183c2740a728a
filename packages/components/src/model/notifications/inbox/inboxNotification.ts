import type {NotificationType} from '../NotificationType'

/** An item of a user's inbox. */
export type InboxNotification = {
  /** Plain text if the type is `Chat_NewMessage`, otherwise Markdown. */
  body?: string
  /** A path of the app. */
  deepLink?: string
  experimentOverrides?: {imageUri?: string}
  imageAlt?: string
  imageUri?: string
  lastModifiedAt?: number
  /** Read if greater than 0. */
  lastReadAt?: number
  /** The quoted message. */
  messageId?: string
  /** Older app versions can't open it. */
  minCodeVersion?: number
  mode?: string
  /** The user whose action caused it. */
  senderId?: string
  title?: string
  type?: NotificationType
  /** Shows this user's photo instead of a picture. */
  userId?: string
}
