import type {ChatSubType, ThreadMemberType} from './threadTypes'

/** Times are milliseconds since the epoch. Where a field is absent, its readers say what that means. */

type Marks = Record<string, true>

/** One conversation, put together from all that tells of it. */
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
  /** Whoever holds one of these roles belongs to the chat. */
  roleIds?: Marks
  source?: string
  threadId?: string
  /** A `ChatSubType`; a topic may also be "general", "introductions" or "social". */
  threadSubType?: string
  threadType?: string
}

export const MessageFlags = {
  /** Everybody in the conversation is mentioned and gets an e-mail. */
  ANNOUNCE: 'announce',
  /** An announcement that is told in the app only. */
  SUPPRESS_ANNOUNCEMENT_EMAIL: 'suppressAnnouncementEmail',
} as const
export type MessageFlags = (typeof MessageFlags)[keyof typeof MessageFlags]
export type MessageFlagsRecord = Partial<Record<MessageFlags, true>>

/** A picture, a GIF or a video of a message. */
export type MessageMediaRecord = {
  contentType?: string
  dimensionsHeight?: number
  dimensionsWidth?: number
  /** from 1; absent until it is uploaded */
  order?: number
  storageProvider?: string
  /** Of a file on this device until it is uploaded. */
  url?: string
}

/** By user id. */
export type MessageMentions = Record<string, {fullName: string}>

export type MessageRecord = {
  content?: string
  /** What the single picture is; see `image`. */
  contentType?: string
  createdAt?: number
  /** On a deleted message, of which only its author and time are left. */
  deleted?: boolean
  flags?: MessageFlagsRecord
  /** One picture, as older versions sent it. Newer messages with `media` put a stand-in here. */
  image?: string
  imageHeight?: number
  imageWidth?: number
  /** Known to this device alone: the back end has not delivered its copy yet. */
  isLocal?: true
  key?: string
  media?: Record<string, MessageMediaRecord>
  mentions?: MessageMentions | null
  ownerId?: string
  replyToMessageId?: string
  /** "supportBot" or "prePopulated" on what the back end wrote by itself. */
  source?: string
}

/** Says or shows something, in somebody's name. @public */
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

/** Something that happened to a conversation, told between its messages. */
export type ThreadUpdate = {
  key?: string
  updateMetadata?: {checkInCount?: number; userIds?: Marks}
  /** Whom it concerns. */
  updateTargetUserId?: string
  updateTimestamp?: number
  /** Who did it. */
  updateTriggerUserId?: string
  updateType?: ThreadUpdateType
}

export type ThreadNotificationSettings = {
  newMembers?: {enabled?: boolean; timestamp?: number}
  newMessages?: {enabled?: boolean; timestamp?: number}
}

/** What one person sees and has read of a chat. */
export type UserChatState = {
  chatDescription?: string
  chatImageUrl?: string
  chatName?: string
  chatSubType?: ChatSubType
  chatType?: string
  communityId?: string
  /** absent: yes */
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

/** What one person has read of a group's topic. */
export type PerUserThreadState = {
  /** "subscribed": has joined. Any other text: has left. */
  currentState?: string
  currentStateTimestamp?: number
  lastReadTimestamp?: number
  notificationSettings?: ThreadNotificationSettings | null
}

/** What everybody shares of a group's topic. */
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
  /** Who deleted it. */
  ownerId?: string
  timestamp?: number
  /** "CHAT": the whole chat is gone. */
  type?: string
}

export type PollOptionRecord = {
  /** from 1 */
  order?: number
  text?: string
  /** Tells that somebody has voted; the voters themselves are asked for. */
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
