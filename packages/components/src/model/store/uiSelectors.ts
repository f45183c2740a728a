import {resolveSendState, SendState} from './sendState'
import type {UiState} from './uiSlice'

export type UiRootState = {ui: UiState}

/** Shared, so that a missing record never counts as changed. */
const emptyRecord: Readonly<Record<string, never>> = Object.freeze({})

export const ContentSendStateSelector = ({ui}: UiRootState, contentId: string) =>
  resolveSendState(ui.FIELD_CONTENT_SEND_STATE?.[contentId])

export const CommunityContentSendStateSelector = (
  {ui}: UiRootState,
  communityId: string,
  contentId: string,
) => resolveSendState(ui.FIELD_COMMUNITY_CONTENT_SEND_STATE?.[communityId]?.[contentId])

export const selectInAppBadges = ({ui}: UiRootState) => ui.inAppBadges ?? emptyRecord
/** @public */
export const selectInviteMembersModalVisible = ({ui}: UiRootState) =>
  ui.inviteMembersModalVisible ?? false
export const selectIsZorviAdmin = ({ui}: UiRootState) => ui.isZorviAdmin ?? false
export const selectIsZorviAdminLoading = ({ui}: UiRootState) => ui.isZorviAdminLoading
export const selectIsSbEnabled = ({ui}: UiRootState) => ui.sbEnabled
export const selectLocalPhotoUris = ({ui}: UiRootState) => ui.localPhotoUris ?? emptyRecord
export const selectPendingUploadProgress = ({ui}: UiRootState) =>
  ui.pendingUploadProgress ?? emptyRecord
export const selectPendingUploadState = ({ui}: UiRootState) => ui.pendingUploadState ?? emptyRecord
export const selectUserContentLoadState = ({ui}: UiRootState) =>
  ui.userContentLoadState ?? emptyRecord
export const selectIsUploading = (state: UiRootState) =>
  Object.values(selectPendingUploadState(state)).includes(SendState.STARTED)
export const selectStoreError = ({ui}: UiRootState) => ui.storeError ?? null
export const selectResetForE2ETest = ({ui}: UiRootState) => ui.resetForE2ETest ?? false
