import {use, useEffect, useMemo} from 'react'
import {useSelector} from 'react-redux'
import {CommunityContext} from '../../groups/CommunityContext'
import {useAppDispatch} from '../../store/useAppDispatch'
import {PhotosFirebase} from '../PhotosFirebase'
import {
  AllCommunityAlbumsSelector,
  AllCommunityPhotosSelector,
  type PhotosRootState,
} from '../photosSelectors'
import {findMissingPhotos, listAlbumPhotos} from './listAlbumPhotos'

/** An album and its newest photos arrive one after the other. */
const patience = 2000

/** The photos of an album of the screen's group, the newest addition first. */
export const useAlbumPhotos = ({albumId, enabled = true}: {albumId: string; enabled?: boolean}) => {
  const {communityId} = use(CommunityContext)
  const dispatch = useAppDispatch()
  const addedAt = useSelector(
    (state: PhotosRootState) => AllCommunityAlbumsSelector(state)[communityId]?.[albumId]?.photos,
  )
  const photos = useSelector(
    (state: PhotosRootState) => AllCommunityPhotosSelector(state)[communityId],
  )

  useEffect(() => {
    if (!enabled || !communityId) return
    dispatch(PhotosFirebase.attachCommunityAlbumsListener(communityId))
    void dispatch(PhotosFirebase.attachCommunityPhotosListener(communityId))
  }, [communityId, dispatch, enabled])

  const missing = useMemo(() => findMissingPhotos(addedAt, photos).join(), [addedAt, photos])
  useEffect(() => {
    if (!enabled || !missing) return undefined
    const load = () => void dispatch(PhotosFirebase.loadPhotos(communityId, missing.split(',')))
    const timer = setTimeout(load, patience)
    return () => clearTimeout(timer)
  }, [communityId, dispatch, enabled, missing])

  return useMemo(() => listAlbumPhotos(addedAt, photos), [addedAt, photos])
}
