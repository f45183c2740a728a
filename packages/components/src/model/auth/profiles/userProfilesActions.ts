import {createAction} from '@reduxjs/toolkit'
import type {UserProfileRecord} from './userProfileRecord'

type ProfileOfUser = {profile: UserProfileRecord; userId: string}

export const UserProfileChanged = createAction<ProfileOfUser>('userProfiles/UserProfileChanged')

/** The signed-in person's profile came into being. */
export const UserProfileCreated = createAction<ProfileOfUser>('userProfiles/UserProfileCreated')

/** The payload is the user's id. */
export const UserProfileDeleted = createAction<string>('userProfiles/UserProfileDeleted')

/** The payload is the id of the person whose profile a screen shows, or '' for nobody. */
export const SelectedUserChanged = createAction<string>('userProfiles/SelectedUserChanged')
