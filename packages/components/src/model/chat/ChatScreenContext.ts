import {createContext, type RefObject} from 'react'
import type {MediaMetadata} from '@/model/media/mediaRecords'
import type {ThreadRecord} from './chatRecords'
import type {PendingMedia} from './usePendingMedia'

/** The conversation that a screen is about, and what everything in it does with it. */
export type ChatScreen = {
  /** Of the group that it belongs to, or within which it was opened. */
  communityId: string
  getUploadThumbnail: (upload: {mediaId: string}) => MediaMetadata | undefined
  /** False only when the back end has said so. */
  hasPermission: boolean
  /** Leads the group that the conversation belongs to. */
  isAdmin: boolean
  /** Could not find out what the conversation is. */
  isLookupFailed: boolean
  /** Absent until it is known. */
  joined?: boolean
  /** Shows the pictures at once and sends them when they are uploaded. It never fails. */
  onBatchUploadMedia: (media: readonly PendingMedia[]) => Promise<void>
  /** Opens somebody's profile. */
  onUserPress: (userId: string) => void
  retryLookup: () => void
  setUploadThumbnail: (upload: {mediaId: string; thumbnail?: MediaMetadata}) => void
  /** Absent until the device holds it. */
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

/** Filled by the list while it is there. */
export const ChatScreenScrollContext = createContext<RefObject<ChatScroll | null>>({current: null})
