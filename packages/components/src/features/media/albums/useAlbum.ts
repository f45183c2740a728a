import {use} from 'react'
import {useSelector} from 'react-redux'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {AllPhotosAlbumId, type CommunityAlbumRecord} from '@/model/media/mediaRecords'
import {AllCommunityAlbumsSelector, type PhotosRootState} from '@/model/media/photosSelectors'

const allPhotos: CommunityAlbumRecord = {albumId: AllPhotosAlbumId, albumName: 'All Photos'}

/**
 * An album of the surrounding group. While it loads, returns an empty "All Photos" album without a
 * group id.
 */
export const useAlbum = (albumId: string): CommunityAlbumRecord => {
  const {communityId} = use(CommunityContext)
  return (
    useSelector(
      (state: PhotosRootState) => AllCommunityAlbumsSelector(state)[communityId]?.[albumId],
    ) ?? allPhotos
  )
}
