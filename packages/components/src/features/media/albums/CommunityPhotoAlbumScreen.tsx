import {useRoute} from '@react-navigation/native'
import {use} from 'react'
import {StyleSheet, View} from 'react-native'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useIsAlbumGone} from '@/model/media/useIsAlbumGone'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {AlbumGrid} from './AlbumGrid'
import {AlbumHeader} from './AlbumHeader'
import {AlbumThreeDotMenu} from './AlbumThreeDotMenu'
import {AlbumUploaderForWeb} from './AlbumUploaderForWeb'
import {GetAlbumName} from './GetAlbumName'
import {MissingAlbum} from './MissingAlbum'
import {PhotoThumbnailMode} from './PhotoThumbnailMode'
import {useAlbum} from './useAlbum'
import {useAlbumPhotos} from './useAlbumPhotos'

/** An album of the group. */
export function CommunityPhotoAlbumScreen() {
  const {albumId = ''} = useRoute<RouteOf<'CommunityPhotoAlbumScreen'>>().params ?? {}
  const album = useAlbum(albumId)
  const photos = useAlbumPhotos({albumId})
  const {t} = useTranslation()
  // Removing from the wrong album would remove everywhere.
  const hasOpened = album.albumId === albumId && album.communityId !== undefined
  const {communityId} = use(CommunityContext)
  const isGone = useIsAlbumGone(communityId, albumId, !hasOpened)
  // A new group has no album yet, which is as good as an empty one.
  const isEmpty = hasOpened ? Object.keys(album.photos ?? {}).length === 0 : isGone
  const isLoading = !isEmpty && photos.length === 0

  if (album.albumId !== albumId) return <MissingAlbum albumId={albumId} />

  return (
    <View style={styles.screen}>
      <AlbumHeader
        name={GetAlbumName(album)}
        note={isLoading ? '' : t('groupSettings:photosCount', {count: photos.length})}
        right={hasOpened ? <AlbumThreeDotMenu album={album} /> : <View style={styles.noMenu} />}
      />
      {isLoading ? (
        <View style={styles.waiting}>
          <Spinner color={NewPalette.white} size="large" />
        </View>
      ) : (
        <AlbumGrid album={album} mode={PhotoThumbnailMode.VIEW} photos={photos} />
      )}
      <AlbumUploaderForWeb />
    </View>
  )
}

const styles = StyleSheet.create({
  // Keeps the name in the middle.
  noMenu: {width: 40},
  screen: {backgroundColor: NewPalette.black, flex: 1},
  waiting: {alignItems: 'center', flex: 1, justifyContent: 'center', padding: 32},
})
