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

/** An album and its newest photos arrive one after the other. */
const patience = 2000
/** More are missing only while the first read of all is on its way. */
const readsAtOnce = 50

/** The photos of an album of the screen's group, the newest addition first. */
export const useAlbumPhotos = ({albumId, enabled = true}: {albumId: string; enabled?: boolean}) => {
  const {communityId} = use(CommunityContext)
  const dispatch = useAppDispatch()
  const addedAt = useSelector(
    (state: PhotosRootState) => AllCommunityAlbumsSelector(state)[communityId]?.[albumId]?.photos,
  )
  const source = useSelector(
    (state: PhotosRootState) => AllCommunityPhotosSelector(state)[communityId],
  )

  useEffect(() => {
    if (!enabled || !communityId) return
    dispatch(PhotosFirebase.attachCommunityAlbumsListener(communityId))
    void dispatch(PhotosFirebase.attachCommunityPhotosListener(communityId))
  }, [communityId, dispatch, enabled])

  const {missing, photos} = resolveAlbumPhotos(addedAt, source)
  useEffect(() => {
    if (!enabled || !missing.length) return undefined
    const some = missing.slice(0, readsAtOnce)
    const load = () => void dispatch(PhotosFirebase.loadPhotos(communityId, some))
    const timer = setTimeout(load, patience)
    return () => clearTimeout(timer)
  }, [communityId, dispatch, enabled, missing])

  return photos
}
