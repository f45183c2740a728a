import {t} from '../../../translations/translate'
import {AllPhotosAlbumId, type CommunityAlbumRecord} from '../../../model/media/mediaRecords'

export const GetAlbumName = (album?: CommunityAlbumRecord | null) => {
  if (album?.albumId === AllPhotosAlbumId) return t('groupSettings:allPhotos')
  if (album?.albumId === 'bestOf2019') return t('groupSettings:bestOf2019')
  return album?.albumName ?? ''
}
