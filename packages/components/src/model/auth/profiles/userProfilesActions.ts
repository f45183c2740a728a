import {createAction} from '@reduxjs/toolkit'
import type {UserProfileRecord} from './userProfileRecord'

type ProfileOfUser = {profile: UserProfileRecord; userId: string}

export const UserProfileChanged = createAction<ProfileOfUser>('userProfiles/UserProfileChanged')

/** The signed-in user's profile was created. */
export const UserProfileCreated = createAction<ProfileOfUser>('userProfiles/UserProfileCreated')

/** The payload is the user's id. */
export const UserProfileDeleted = createAction<string>('userProfiles/UserProfileDeleted')

/** The payload is the id of the user whose profile a screen shows, or '' for none. */
export const SelectedUserChanged = createAction<string>('userProfiles/SelectedUserChanged')
