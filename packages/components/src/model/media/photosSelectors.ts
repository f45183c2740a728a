import {createSelector} from '@reduxjs/toolkit'
import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {emptyRecord} from '@/model/store/emptyRecord'
import type {PhotosState} from './photosSlice'

/** State persisted by an earlier version may lack any field. */
export type PhotosRootState = {photos: Partial<PhotosState>}

export const AllCommunityAlbumsSelector = ({
  photos,
}: PhotosRootState): PhotosState['FIELD_COMMUNITY_ALBUMS'] =>
  photos.FIELD_COMMUNITY_ALBUMS ?? emptyRecord
export const AllCommunityPhotosSelector = ({
  photos,
}: PhotosRootState): PhotosState['FIELD_COMMUNITY_PHOTOS'] =>
  photos.FIELD_COMMUNITY_PHOTOS ?? emptyRecord
export const AllPrivateChatPhotosSelector = ({
  photos,
}: PhotosRootState): PhotosState['FIELD_PRIVATE_CHAT_PHOTOS'] =>
  photos.FIELD_PRIVATE_CHAT_PHOTOS ?? emptyRecord

export const LastPhotoTimestampForCommunitySelector = (
  {photos}: PhotosRootState,
  communityId: string,
) => photos.FIELD_MOST_RECENT_COMMUNITY_PHOTO_TIMESTAMP?.[communityId] ?? 0
export const LastPhotoTimestampForPrivateChatSelector = (
  {photos}: PhotosRootState,
  threadId: string,
) => photos.FIELD_MOST_RECENT_PRIVATE_CHAT_PHOTO_TIMESTAMP?.[threadId] ?? 0

const selectActiveId = (state: Pick<CommunitiesRootState, 'communities'>) =>
  selectActiveCommunityId(state)

/** @public */
export const ActiveCommunityAlbumsSelector = createSelector(
  [AllCommunityAlbumsSelector, selectActiveId],
  (albums, communityId) => albums[communityId] ?? emptyRecord,
)
/** @public */
export const ActiveCommunityPhotosSelector = createSelector(
  [AllCommunityPhotosSelector, selectActiveId],
  (photos, communityId) => photos[communityId] ?? emptyRecord,
)
