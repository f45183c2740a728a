import {createReducer, isAnyOf} from '@reduxjs/toolkit'
import {SigningOutAction} from '@/model/auth/authActions'
import {UserProfileChanged} from '@/model/auth/profiles/userProfilesActions'
import {
  ACTION_ADD_MESSAGE_UNSORTED,
  ACTION_BULK_ADD_MESSAGES,
  ACTION_COMPACT_THREAD,
  ThreadStateLoaded,
} from '@/model/chat/threadsActions'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {
  ACTION_STORE_COMMUNITY_PHOTO,
  ACTION_STORE_PRIVATE_CHAT_PHOTO,
} from '@/model/media/photosActions'
import {NavigationActions} from '@/model/navigation/navigationActions'
import {
  StripeSubscriptionsLoaded_ByActiveUser,
  StripeUserUpdated,
} from '@/model/payments/stripeActions'
import {AppColdStart, AppReset} from './appActions'
import {ContentIds} from './ContentIds'
import {ContentLoadState, type ContentSendStateRecord, SendState} from './sendState'
import {
  ACTION_SET_COMMUNITY_CONTENT_SEND_STATE,
  ACTION_SET_CONTENT_SEND_STATE,
  ActionCustomClaimsLoaded,
  ActionPendingUploadFinished,
  ActionPendingUploadProgress,
  ActionPendingUploadStarted,
  ClearE2ETestReset,
  type InAppBadgeRecord,
  InAppBadgesChanged,
  ResetForE2ETests,
  StoreErrorOccurred,
  type StoreErrorRecord,
  ToggleInviteMembersModal,
  TriggerStoreError,
} from './uiActions'

/**
 * The state may have been stored by an older version of the app, without some of the optional maps.
 */
export type UiState = {
  activeCommunityId: string
  communityContentLoadState?: Record<string, ContentLoadState>
  FIELD_COMMUNITY_CONTENT_SEND_STATE?: Record<string, Record<string, ContentSendStateRecord>>
  FIELD_CONTENT_SEND_STATE?: Record<string, ContentSendStateRecord>
  inAppBadges?: InAppBadgeRecord
  inviteMembersModalVisible: boolean
  isZorviAdmin: boolean
  isZorviAdminLoading: boolean
  localPhotoUris?: Record<string, string>
  pendingUploadProgress?: Record<string, number>
  pendingUploadState?: Record<string, SendState>
  resetForE2ETest: boolean
  sbEnabled: boolean
  storeError: StoreErrorRecord | null
  userContentLoadState?: Record<string, ContentLoadState>
}

const initialState: UiState = {
  activeCommunityId: '',
  communityContentLoadState: {},
  FIELD_COMMUNITY_CONTENT_SEND_STATE: {},
  FIELD_CONTENT_SEND_STATE: {},
  inAppBadges: {},
  inviteMembersModalVisible: false,
  isZorviAdmin: false,
  isZorviAdminLoading: true,
  localPhotoUris: {},
  pendingUploadProgress: {},
  pendingUploadState: {},
  resetForE2ETest: false,
  sbEnabled: false,
  storeError: null,
  userContentLoadState: {},
}

const setSendState = (state: UiState, contentId: string, sendState: SendState) => {
  state.FIELD_CONTENT_SEND_STATE ??= {}
  state.FIELD_CONTENT_SEND_STATE[contentId] = {state: sendState, timestamp: Date.now()}
}

/**
 * Receiving a message from the database proves that it was sent, even if the response to the send
 * call was lost.
 */
const confirmSent = (state: UiState, messageId: string) => {
  const record = state.FIELD_CONTENT_SEND_STATE?.[messageId]
  if (record && record.state !== SendState.SUCCESS)
    setSendState(state, messageId, SendState.SUCCESS)
}

const setUploadState = (state: UiState, uploadId: string, sendState: SendState) => {
  state.pendingUploadState ??= {}
  state.pendingUploadState[uploadId] = sendState
}

const setLocalPhotoUri = (state: UiState, photoId: string, uri: string) => {
  state.localPhotoUris ??= {}
  state.localPhotoUris[photoId] = uri
}

/** Leaves out the activity of the open group, because the user is looking at it. */
const withoutActivityOf = (communityId: string, badges: InAppBadgeRecord): InAppBadgeRecord => {
  if (!communityId || !badges.communityLastActivity) return badges
  const {[communityId]: _, ...communityLastActivity} = badges.communityLastActivity
  return {...badges, communityLastActivity}
}

export const UiReducer = createReducer(initialState, builder =>
  builder
    .addCase(ACTION_SET_COMMUNITY_CONTENT_SEND_STATE, (state, {payload}) => {
      const groups = (state.FIELD_COMMUNITY_CONTENT_SEND_STATE ??= {})
      const contents = (groups[payload.communityId] ??= {})
      contents[payload.contentId] = {state: payload.sendState, timestamp: Date.now()}
    })
    .addCase(ACTION_SET_CONTENT_SEND_STATE, (state, {payload}) =>
      setSendState(state, payload.contentId, payload.sendState),
    )
    .addCase(ActionCustomClaimsLoaded, (state, {payload}) => {
      state.isZorviAdmin = Boolean(payload.admin)
      state.sbEnabled = Boolean(payload.sb)
      state.isZorviAdminLoading = false
    })
    .addCase(ActionPendingUploadStarted, (state, {payload}) =>
      setUploadState(state, payload.uploadId, SendState.STARTED),
    )
    .addCase(ActionPendingUploadProgress, (state, {payload}) => {
      state.pendingUploadProgress ??= {}
      state.pendingUploadProgress[payload.uploadId] = payload.progressPercent
    })
    .addCase(ActionPendingUploadFinished, (state, {payload}) => {
      delete state.pendingUploadProgress?.[payload.uploadId]
      setUploadState(state, payload.uploadId, payload.sendState)
    })
    .addCase(InAppBadgesChanged, (state, {payload}) => {
      state.inAppBadges = withoutActivityOf(state.activeCommunityId, payload)
    })
    .addCase(StoreErrorOccurred, (state, {payload}) => {
      state.storeError = payload
    })
    .addCase(ToggleInviteMembersModal, state => {
      state.inviteMembersModalVisible = !state.inviteMembersModalVisible
    })
    .addCase(ResetForE2ETests, state => {
      state.resetForE2ETest = true
    })
    .addCase(ClearE2ETestReset, state => {
      state.resetForE2ETest = false
    })
    .addCase(TriggerStoreError, () => {
      throw new Error('Store error triggered for testing')
    })
    .addCase(ActiveCommunityChanged, (state, {payload}) => {
      state.activeCommunityId = payload
    })
    .addCase(ACTION_ADD_MESSAGE_UNSORTED, (state, {payload}) => {
      if (!payload.isLocal) confirmSent(state, payload.messageId)
      for (const [mediaId, {url}] of Object.entries(payload.message.media ?? {})) {
        const isUploadedHere = Boolean(state.pendingUploadState?.[mediaId])
        if (url && isUploadedHere && !state.localPhotoUris?.[mediaId]) {
          setLocalPhotoUri(state, mediaId, url)
        }
      }
    })
    .addCase(ACTION_BULK_ADD_MESSAGES, (state, {payload}) => {
      for (const messageId of Object.keys(payload.messages)) confirmSent(state, messageId)
    })
    .addCase(ACTION_COMPACT_THREAD, (state, {payload}) =>
      setSendState(state, payload.threadId, SendState.SUCCESS),
    )
    .addCase(ThreadStateLoaded, (state, {payload}) => {
      const {lastActivityTimestamp = 0, lastReadTimestamp = 0} = payload.chatState
      if (lastReadTimestamp >= lastActivityTimestamp) {
        setSendState(state, payload.threadId, SendState.SUCCESS)
      }
    })
    .addCase(UserProfileChanged, (state, {payload}) =>
      setSendState(state, payload.userId, SendState.SUCCESS),
    )
    .addCase(StripeUserUpdated, state => {
      state.userContentLoadState ??= {}
      state.userContentLoadState[ContentIds.PAYMENT_CUSTOMER] = ContentLoadState.LOADED
    })
    .addCase(StripeSubscriptionsLoaded_ByActiveUser, state => {
      state.userContentLoadState ??= {}
      state.userContentLoadState[ContentIds.USER_SUBSCRIPTIONS_COLLECTION] = ContentLoadState.LOADED
    })
    .addCase(NavigationActions.LocationChanged, state => {
      state.inviteMembersModalVisible = false
    })
    .addCase(AppColdStart, state => {
      for (const [uploadId, sendState] of Object.entries(state.pendingUploadState ?? {})) {
        if (sendState === SendState.STARTED || sendState === SendState.UNKNOWN) {
          setUploadState(state, uploadId, SendState.ERROR)
        }
      }
    })
    .addMatcher(
      isAnyOf(ACTION_STORE_COMMUNITY_PHOTO, ACTION_STORE_PRIVATE_CHAT_PHOTO),
      (state, {payload}) => {
        if (payload.localUri && payload.photoId) {
          setLocalPhotoUri(state, payload.photoId, payload.localUri)
        }
      },
    )
    .addMatcher(isAnyOf(AppReset, SigningOutAction), () => initialState),
)
