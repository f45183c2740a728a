import {createContext, type RefObject} from 'react'
import type {MediaMetadata} from '@/model/media/mediaRecords'
import type {ThreadRecord} from './chatRecords'
import type {PendingMedia} from './usePendingMedia'

/** The conversation that a screen shows, and the screen's actions for it. */
export type ChatScreen = {
  /** The group that the conversation belongs to, or in which it was opened. */
  communityId: string
  getUploadThumbnail: (upload: {mediaId: string}) => MediaMetadata | undefined
  /** False only if the back end has refused access. */
  hasPermission: boolean
  /** Whether the user leads the conversation's group. */
  isAdmin: boolean
  /** Loading the conversation's type failed. */
  isLookupFailed: boolean
  /** Undefined until known. */
  joined?: boolean
  /** Shows the media immediately and sends them when they are uploaded. Never rejects. */
  onBatchUploadMedia: (media: readonly PendingMedia[]) => Promise<void>
  /** Opens a user's profile. */
  onUserPress: (userId: string) => void
  retryLookup: () => void
  setUploadThumbnail: (upload: {mediaId: string; thumbnail?: MediaMetadata}) => void
  /** Undefined until loaded. */
  thread?: ThreadRecord
  threadId: string
  threadSubType: string
  threadType: string
  userId: string
}

const doNothing = () => undefined

export const ChatScreenContext = createContext<ChatScreen>({
  communityId: '',
  getUploadThumbnail: doNothing,
  hasPermission: true,
  isAdmin: false,
  isLookupFailed: false,
  onBatchUploadMedia: async () => undefined,
  onUserPress: doNothing,
  retryLookup: doNothing,
  setUploadThumbnail: doNothing,
  threadId: '',
  threadSubType: '',
  threadType: '',
  userId: '',
})

export type ChatScroll = {
  scrollToBottom: () => void
  scrollToMessage: (messageId: string) => void
}

/** Set by the message list while it is mounted. */
export const ChatScreenScrollContext = createContext<RefObject<ChatScroll | null>>({current: null})
