import {createSelector} from '@reduxjs/toolkit'
import {shallowEqual} from 'react-redux'
import {
  selectAllUserProfiles,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {emptyRecord} from '@/model/store/emptyRecord'
import {sortByCharacters} from '@/translations/nameOrder'
import type {ReactionEntry} from './reactionRecords'
import type {ReactionsState} from './reactionsSlice'

export type ReactionsRootState = {reactions: Partial<ReactionsState>}

/** A shared constant, so that selectors return the same reference. */
const noReactions: readonly ReactionEntry[] = Object.freeze([])

/** By thread id, message key and reaction id. */
export const AllMessageReactionsSelector = ({
  reactions,
}: ReactionsRootState): ReactionsState['FIELD_MESSAGE_TO_REACTIONS'] =>
  reactions.FIELD_MESSAGE_TO_REACTIONS ?? emptyRecord

export const MessageReactionsSelector = (
  state: ReactionsRootState,
  threadId: string,
  messageId: string,
): Record<string, ReactionEntry> | undefined =>
  AllMessageReactionsSelector(state)[threadId]?.[messageId]

/** Create one selector for each message, so that each has its own memoized result. */
export const makeCurrentReactionForMessageSelector = (
  userId: string,
  threadId: string,
  messageId: string,
) =>
  createSelector(
    (state: ReactionsRootState) => MessageReactionsSelector(state, threadId, messageId),
    (reactions): readonly ReactionEntry[] => {
      if (!reactions) return noReactions
      const own = Object.values(reactions).filter(reaction => reaction.userId === userId)
      return own.length > 0 ? own : noReactions
    },
    {memoizeOptions: {resultEqualityCheck: shallowEqual}},
  )

const byName = <Value>(
  entries: [userId: string, Value][],
  profiles: ReturnType<typeof selectAllUserProfiles>,
) => sortByCharacters(entries, ([userId]) => profiles[userId]?.fullName).map(([, value]) => value)

/** Reactions sorted by user name. Users whose profile isn't loaded yet come first. */
export const makeReactionListForMessageSelector = (threadId: string, messageId: string) =>
  createSelector(
    [
      (state: ReactionsRootState) => MessageReactionsSelector(state, threadId, messageId),
      (state: UserProfilesRootState) => selectAllUserProfiles(state),
    ],
    (reactions = emptyRecord, profiles): [reactionId: string, ReactionEntry][] =>
      byName(
        Object.entries(reactions).map(entry => [entry[1].userId, entry]),
        profiles,
      ),
  )

export const selectReactionMaxTimestampsPerThread = ({
  reactions,
}: ReactionsRootState): Record<string, number> => reactions.maxTimestampPerThread ?? emptyRecord
export const selectReactionMinTimestampsPerThread = ({
  reactions,
}: ReactionsRootState): Record<string, number> => reactions.minTimestampPerThread ?? emptyRecord

type PhotoReactions = ReactionsState['FIELD_COMMUNITY_PHOTO_REACTIONS']

export const AllCommunityPhotoReactionsSelector = ({
  reactions,
}: ReactionsRootState): PhotoReactions => reactions.FIELD_COMMUNITY_PHOTO_REACTIONS ?? emptyRecord

export const ActiveCommunityPhotoReactionsSelector = (
  state: Pick<CommunitiesRootState, 'communities'> & ReactionsRootState,
): PhotoReactions[string] =>
  AllCommunityPhotoReactionsSelector(state)[selectActiveCommunityId(state)] ?? emptyRecord

/** @public */
export const makeReactionListForPhotoSelector = (photoId: string) =>
  createSelector(
    [
      (state: Parameters<typeof ActiveCommunityPhotoReactionsSelector>[0]) =>
        ActiveCommunityPhotoReactionsSelector(state)[photoId],
      (state: UserProfilesRootState) => selectAllUserProfiles(state),
    ],
    (reactions = emptyRecord, profiles): [userId: string, reactionType: number][] =>
      byName(
        Object.entries(reactions).map(entry => [entry[0], entry]),
        profiles,
      ),
  )
