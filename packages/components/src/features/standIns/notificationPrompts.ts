import type {AppThunk} from '../store/thunk'

/** Waits for the notifications area: nobody is asked for permission yet. */
export const NotificationPermissionsPrompt = {
  FIRST_RUN: 'FIRST_RUN',
  JOINED_FIRST_GROUP: 'JOINED_FIRST_GROUP',
  REQUESTED_TO_JOIN_COMMUNITY: 'REQUESTED_TO_JOIN_COMMUNITY',
} as const

export const NotificationsService = {
  requestPermissionsWithPrompt:
    (_prompt: keyof typeof NotificationPermissionsPrompt): AppThunk =>
    () =>
      undefined,
}
