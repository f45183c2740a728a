import {createAction} from '@reduxjs/toolkit'
import type {MessageReaction} from './reactionRecords'

export const ACTION_REACTIONS_UPDATED = createAction<{
  /** `reactions` contains all reactions since this time, so missing ones were removed. */
  completeSince?: number
  /** The user has just added them, and the back end may not have stored them yet. */
  isLocal?: boolean
  reactions: Record<string, MessageReaction>
  threadId: string
}>('reactions/ACTION_REACTIONS_UPDATED')

export const ACTION_REACTIONS_REMOVED = createAction<{
  reactions: [reactionId: string, reaction: MessageReaction][]
  threadId: string
}>('reactions/ACTION_REACTIONS_REMOVED')

/** Removes a user's reaction in any skin tone. */
export const ACTION_CLEAR_SYMBOL_FOR_USER = createAction<{
  entityId: string
  symbol: string
  threadId: string
  userId: string
}>('reactions/ACTION_CLEAR_SYMBOL_FOR_USER')

/** All reactions to a group photo: numeric types by user id. */
export const ACTION_STORE_COMMUNITY_PHOTO_REACTIONS = createAction<{
  communityId: string
  photoId: string
  reactions: Record<string, number>
}>('reactions/ACTION_STORE_COMMUNITY_PHOTO_REACTIONS')
