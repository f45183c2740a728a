import type {MediaMetadata} from '@/model/media/mediaRecords'
import type {ChatSubType, ThreadMemberType} from './threadTypes'

/** Times are milliseconds since the epoch. */

type Marks = Record<string, true>

/** A conversation, merged from several database records. */
export type ThreadRecord = {
  /** Empty for private chats, and for an event's chat, which several groups may share. */
  communityId?: string
  creationTimestamp?: number
  heroImageUrl?: string
  lastUpdateTimestamp?: number
  lastUpdateUserId?: string
  name?: string
  notes?: string
  ownerId?: string
  /** Members with one of these roles belong to the chat. */
  roleIds?: Marks
  source?: string
  threadId?: string
  /** A `ChatSubType`; a topic may also be "general", "introductions" or "social". */
  threadSubType?: string
  threadType?: string
}

export const MessageFlags = {
  /** Mentions and e-mails everybody in the conversation. */
  ANNOUNCE: 'announce',
  /** Shows the announcement only in the app, without an e-mail. */
  SUPPRESS_ANNOUNCEMENT_EMAIL: 'suppressAnnouncementEmail',
} as const
export type MessageFlags = (typeof MessageFlags)[keyof typeof MessageFlags]
export type MessageFlagsRecord = Partial<Record<MessageFlags, true>>

/** A picture, a GIF or a video of a message. */
export type MessageMediaRecord = {
  contentType?: string
  dimensionsHeight?: number
  dimensionsWidth?: number
  /** Position, starting at 1; undefined until uploaded. */
  order?: number
  storageProvider?: string
  /** A smaller copy of a photo, or a video's preview image. Added by the back end; older messages have none. */
  thumbnail?: MediaMetadata
  /** A local file until uploaded. */
  url?: string
}

/** By user id. */
export type MessageMentions = Record<string, {fullName: string}>

export type MessageRecord = {
  content?: string
  /** The content type of `image`. */
  contentType?: string
  createdAt?: number
  /** Set on tombstones of deleted messages, which keep only author and time. */
  deleted?: boolean
  flags?: MessageFlagsRecord
  /**
   * A single picture, from older app versions. Messages with `media` contain a placeholder here.
   */
  image?: string
  imageHeight?: number
  imageWidth?: number
  /** Only on this device: the back end hasn't sent its copy yet. */
  isLocal?: true
  key?: string
  media?: Record<string, MessageMediaRecord>
  mentions?: MessageMentions | null
  ownerId?: string
  replyToMessageId?: string
  /** "supportBot" or "prePopulated" for messages that the back end created. */
  source?: string
}

/** Whether the message has an author and any content. @public */
export const isValidChatMessage = ({content, image, media, ownerId}: MessageRecord) =>
  Boolean(ownerId && (content || image || media))

export const ThreadUpdateType = {
  CHECKIN_MILESTONE_ACHIEVED: 'checkin_milestone_achieved',
  EVENT_UPDATED: 'event_updated',
  HERO_IMAGE_UPDATED: 'hero_image_updated',
  MEDIA_ALBUM_ENTRIES_ADDED_BY_MANY: 'media_album_entries_added_by_many',
  MEDIA_ALBUM_ENTRIES_ADDED_BY_ONE: 'media_album_entries_added_by_one',
  MEMBER_ADDED: 'member_added',
  MEMBER_REMOVED: 'member_removed',
  NOTES_UPDATED: 'notes_updated',
  TITLE_UPDATED: 'title_updated',
} as const
export type ThreadUpdateType = (typeof ThreadUpdateType)[keyof typeof ThreadUpdateType]

/** An event of a conversation, shown between its messages. */
export type ThreadUpdate = {
  key?: string
  updateMetadata?: {checkInCount?: number; userIds?: Marks}
  /** The user that was added or removed, for example. */
  updateTargetUserId?: string
  updateTimestamp?: number
  /** The user who made the change. */
  updateTriggerUserId?: string
  updateType?: ThreadUpdateType
}

export type ThreadNotificationSettings = {
  newMembers?: {enabled?: boolean; timestamp?: number}
  newMessages?: {enabled?: boolean; timestamp?: number}
}

/** A user's own state of a chat. */
export type UserChatState = {
  chatDescription?: string
  chatImageUrl?: string
  chatName?: string
  chatSubType?: ChatSubType
  chatType?: string
  communityId?: string
  /** Undefined means true. */
  joined?: boolean
  joinedAt?: number
  lastActivityTimestamp?: number
  lastReadTimestamp?: number
  lastUserMessageTimestamp?: number
  minCodeVersion?: number
  notificationSettings?: ThreadNotificationSettings | null
  source?: string
  unreadCount?: number
}

/** A user's own state of a group's topic. */
export type PerUserThreadState = {
  /** "subscribed" if the user has joined; any other value means left. */
  currentState?: string
  currentStateTimestamp?: number
  lastReadTimestamp?: number
  notificationSettings?: ThreadNotificationSettings | null
}

/** The shared state of a group's topic. */
export type SharedThreadState = {
  lastActivityTimestamp?: number
  lastUserMessageTimestamp?: number
}

export type ThreadMember = {
  fullName?: string
  joinTimestamp?: number
  type?: ThreadMemberType
}

export type ChatMembersRecord = {
  chatType?: string
  members?: Record<string, ThreadMember>
  roleIds?: Marks
}

export type ChatDeletion = {
  messageId?: string
  /** The user who deleted it. */
  ownerId?: string
  timestamp?: number
  /** "CHAT" if the whole chat was deleted. */
  type?: string
}

/** In characters. */
export const longestPollOption = 30

export type PollOptionRecord = {
  /** Position, starting at 1. */
  order?: number
  text?: string
  /** Changes with each vote. The voters are loaded separately. */
  votes?: number
}

export type PollRecord = {
  chatId?: string
  communityId?: string
  createdAt?: number
  createdBy?: string
  deleted?: boolean
  flags?: MessageFlagsRecord
  id?: string
  options?: Record<string, PollOptionRecord>
  question?: string
  threadId?: string
}
