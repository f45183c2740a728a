import {AllPhotosAlbumId, type CommunityAlbumRecord} from '@/model/media/mediaRecords'
import {t} from '@/translations/translate'

export const GetAlbumName = (album?: CommunityAlbumRecord | null) => {
  if (album?.albumId === AllPhotosAlbumId) return t('groupSettings:allPhotos')
  if (album?.albumId === 'bestOf2019') return t('groupSettings:bestOf2019')
  return album?.albumName ?? ''
}
