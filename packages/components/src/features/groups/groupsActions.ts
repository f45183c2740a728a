import {createAction} from '@reduxjs/toolkit'
import type {CommunityMemberRecord} from './communityRecords'

/** The payload is the group's id, or '' for none. */
export const ActiveCommunityChanged = createAction<string>('communities/ActiveCommunityChanged')

/** The signed-in person has joined a group. */
export const UserJoinedCommunity = createAction<{
  communityId: string
  member: CommunityMemberRecord
  userId: string
}>('communities/UserJoinedCommunity')
