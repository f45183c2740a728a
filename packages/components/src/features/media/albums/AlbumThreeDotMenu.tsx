import {use} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {AllPhotosAlbumId, type CommunityAlbumRecord} from '@/model/media/mediaRecords'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {t} from '@/translations/translate'
import {NewPalette} from '@/ui/look/palette'
import {ThreeDotMenu} from '@/ui/overlays/menus/ThreeDotMenu'

export function AlbumThreeDotMenu({album}: {album?: CommunityAlbumRecord}) {
  const {communityId} = use(CommunityContext)
  const isAdmin = useHasRolePermission({communityId, permission: 'admin'})
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  if (!album) return null

  const {albumId = ''} = album
  const addFromAllPhotos = () => {
    logger.logEvent(AnalyticsEvent.ALBUM_ADD_FROM_ALL_PHOTOS, {albumId})
    navigation.goToContent_Album_Selectable({
      albumId: AllPhotosAlbumId,
      mode: 'add',
      targetAlbumId: albumId,
    })
  }
  const removePhotos = () => {
    logger.logEvent(AnalyticsEvent.ALBUM_REMOVE_PHOTOS, {albumId})
    navigation.goToDeepLink(ZorviLinks.GroupSettings_Album_RemovePhotos(communityId, albumId))
  }

  return (
    <ThreeDotMenu
      color={NewPalette.white}
      items={[
        ...(albumId === AllPhotosAlbumId
          ? []
          : [
              {
                icon: 'view-grid' as const,
                label: t('groupSettings:addFromAllPhotos'),
                onPress: addFromAllPhotos,
              },
            ]),
        ...(isAdmin
          ? [
              {
                icon: 'delete' as const,
                label: t('groupSettings:removePhotos'),
                onPress: removePhotos,
              },
            ]
          : []),
      ]}
      title={t('groupSettings:albumOptions')}
    />
  )
}
