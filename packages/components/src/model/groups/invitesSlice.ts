import {createReducer, isAnyOf} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {AppReset} from '@/model/store/appActions'
import {GroupInviteLinkOpened, ProspectiveGroupRemoved} from './groupsActions'

type InvitesState = {
  inviteEmailAddress: string
  inviteFullName: string
  /** The groups whose invite link the user has opened. */
  permissionToJoinGroupIds: Record<string, true>
}

const initialState: InvitesState = {
  inviteEmailAddress: '',
  inviteFullName: '',
  permissionToJoinGroupIds: {},
}

export const InvitesReducer = createReducer(initialState, builder =>
  builder
    .addCase(GroupInviteLinkOpened, (state, {payload: {communityId, email, fullName}}) => {
      if (!communityId) return
      state.permissionToJoinGroupIds[communityId] = true
      if (email) state.inviteEmailAddress = email
      if (fullName) state.inviteFullName = fullName
    })
    .addCase(ProspectiveGroupRemoved, (state, {payload}) => {
      delete state.permissionToJoinGroupIds[payload]
    })
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
