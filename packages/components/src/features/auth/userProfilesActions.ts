import {createAction} from '@reduxjs/toolkit'
import type {UserProfileRecord} from './userProfileRecord'

type ProfileOfUser = {profile: UserProfileRecord; userId: string}

export const UserProfileChanged = createAction<ProfileOfUser>('userProfiles/UserProfileChanged')

/** The signed-in person's profile came into being. */
export const UserProfileCreated = createAction<ProfileOfUser>('userProfiles/UserProfileCreated')
