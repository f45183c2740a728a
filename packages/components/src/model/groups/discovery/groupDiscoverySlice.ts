import {createReducer, isAnyOf} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {AppColdStart, AppReset} from '@/model/store/appActions'
import {ActiveCommunityChanged, GroupPageLeft, GroupPageVisited} from '../groupsActions'

export type GroupDiscoveryState = {
  /** The open group pages, newest first. */
  discoveryStack: {communityId: string; marketplaceId: string}[]
}

const initialState: GroupDiscoveryState = {discoveryStack: []}

export const GroupDiscoveryReducer = createReducer(initialState, builder =>
  builder
    .addCase(GroupPageVisited, (state, {payload}) => {
      state.discoveryStack.unshift({communityId: payload, marketplaceId: ''})
    })
    .addCase(GroupPageLeft, state => {
      state.discoveryStack.shift()
    })
    .addMatcher(
      isAnyOf(ActiveCommunityChanged, AppColdStart, AppReset, SigningOutAction),
      () => initialState,
    ),
)
