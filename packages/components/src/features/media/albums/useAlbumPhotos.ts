import {use, useEffect} from 'react'
import {useSelector} from 'react-redux'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {PhotosFirebase} from '@/model/media/PhotosFirebase'
import {
  AllCommunityAlbumsSelector,
  AllCommunityPhotosSelector,
  type PhotosRootState,
} from '@/model/media/photosSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {resolveAlbumPhotos} from './resolveAlbumPhotos'

/**
 * The album's list may arrive before its newest photos. Loads missing photos one by one only after
 * this delay.
 */
const missingPhotoDelay = 2000
/** More are missing only while the first load is running. */
const maxMissingPhotoReads = 50

/** The photos of an album in the surrounding group, the latest added first. */
export const useAlbumPhotos = ({albumId, enabled = true}: {albumId: string; enabled?: boolean}) => {
  const {communityId} = use(CommunityContext)
  const dispatch = useAppDispatch()
  const addedAt = useSelector(
    (state: PhotosRootState) => AllCommunityAlbumsSelector(state)[communityId]?.[albumId]?.photos,
  )
  const loadedPhotos = useSelector(
    (state: PhotosRootState) => AllCommunityPhotosSelector(state)[communityId],
  )

  useEffect(() => {
    if (!enabled || !communityId) return
    dispatch(PhotosFirebase.attachCommunityAlbumsListener(communityId))
    void dispatch(PhotosFirebase.attachCommunityPhotosListener(communityId))
  }, [communityId, dispatch, enabled])

  const {missing, photos} = resolveAlbumPhotos(addedAt, loadedPhotos)
  useEffect(() => {
    if (!enabled || !missing.length) return undefined
    const photoIds = missing.slice(0, maxMissingPhotoReads)
    const load = () => void dispatch(PhotosFirebase.loadPhotos(communityId, photoIds))
    const timer = setTimeout(load, missingPhotoDelay)
    return () => clearTimeout(timer)
  }, [communityId, dispatch, enabled, missing])

  return photos
}
