import {createAction} from '@reduxjs/toolkit'
import type {SendState} from './sendState'

/** The unread counts of the user, as stored in the database. */
export type InAppBadgeRecord = {
  communityBottomNavBadges?: Record<
    string,
    {benefits?: number; content?: number; events?: number; members?: number; topics?: number}
  >
  communityLastActivity?: Record<string, unknown>
  inboxNotifications?: number
  incompletePayments?: Record<string, unknown>
  myEvents?: number
  newDiscoveryGroups?: number
}

/** The custom claims in the user's ID token. */
export type AuthClaims = {admin?: unknown; sb?: unknown}

/** An error thrown by a reducer; the payload is JSON. */
export type StoreErrorRecord = {action: string; error: string; payload: string}

export const ACTION_SET_COMMUNITY_CONTENT_SEND_STATE = createAction<{
  communityId: string
  contentId: string
  sendState: SendState
}>('ui/ACTION_SET_COMMUNITY_CONTENT_SEND_STATE')

export const ACTION_SET_CONTENT_SEND_STATE = createAction<{
  contentId: string
  sendState: SendState
}>('ui/ACTION_SET_CONTENT_SEND_STATE')

export const ActionCustomClaimsLoaded = createAction<AuthClaims>('ui/ActionCustomClaimsLoaded')

export const ActionPendingUploadStarted = createAction<{uploadId: string}>(
  'ui/ActionPendingUploadStarted',
)

/** Despite its name, `progressPercent` is a fraction from 0 to 1. */
export const ActionPendingUploadProgress = createAction<{
  progressPercent: number
  uploadId: string
}>('ui/ActionPendingUploadProgress')

export const ActionPendingUploadFinished = createAction<{sendState: SendState; uploadId: string}>(
  'ui/ActionPendingUploadFinished',
)

export const InAppBadgesChanged = createAction<InAppBadgeRecord>('ui/InAppBadgesChanged')
export const StoreErrorOccurred = createAction<StoreErrorRecord>('ui/StoreErrorOccurred')
export const ToggleInviteMembersModal = createAction('ui/ToggleInviteMembersModal')
export const ResetForE2ETests = createAction('ui/ResetForE2ETests')
export const ClearE2ETestReset = createAction('ui/ClearE2ETestReset')

/** Throws in the reducer, to test the app's error handling. */
export const TriggerStoreError = createAction('ui/TriggerStoreError')
