import {createAction} from '@reduxjs/toolkit'
import type {MessageReaction} from './reactionRecords'

export const ACTION_REACTIONS_UPDATED = createAction<{
  /** These are all that there are, from the oldest held one on: what is missing was withdrawn. */
  isComplete?: boolean
  /** The person has just given them: the back end may not know them yet. */
  isLocal?: boolean
  reactions: Record<string, MessageReaction>
  threadId: string
}>('reactions/ACTION_REACTIONS_UPDATED')

export const ACTION_REACTIONS_REMOVED = createAction<{
  reactions: [reactionId: string, reaction: MessageReaction][]
  threadId: string
}>('reactions/ACTION_REACTIONS_REMOVED')

/** Takes back what somebody gave, in whatever skin tone. */
export const ACTION_CLEAR_SYMBOL_FOR_USER = createAction<{
  entityId: string
  symbol: string
  threadId: string
  userId: string
}>('reactions/ACTION_CLEAR_SYMBOL_FOR_USER')

/** All reactions to one photo of a group: numbers, by user id. */
export const ACTION_STORE_COMMUNITY_PHOTO_REACTIONS = createAction<{
  communityId: string
  photoId: string
  reactions: Record<string, number>
}>('reactions/ACTION_STORE_COMMUNITY_PHOTO_REACTIONS')
