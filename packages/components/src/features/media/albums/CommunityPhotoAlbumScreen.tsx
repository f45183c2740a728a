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

/** A group's photo album. */
export function CommunityPhotoAlbumScreen() {
  const {albumId = ''} = useRoute<RouteOf<'CommunityPhotoAlbumScreen'>>().params ?? {}
  const album = useAlbum(albumId)
  const photos = useAlbumPhotos({albumId})
  const {t} = useTranslation()
  // Only a loaded album gets the menu: `useAlbum` returns "All Photos" until then, and removing
  // photos from that deletes them from all albums.
  const isAlbumLoaded = album.albumId === albumId && album.communityId !== undefined
  const {communityId} = use(CommunityContext)
  const isMissing = useIsAlbumGone(communityId, albumId, !isAlbumLoaded)
  // A new group has no album record yet, which counts as an empty album.
  const isEmpty = isAlbumLoaded ? Object.keys(album.photos ?? {}).length === 0 : isMissing
  const isLoading = !isEmpty && photos.length === 0

  if (album.albumId !== albumId) return <MissingAlbum albumId={albumId} />

  return (
    <View style={styles.screen}>
      <AlbumHeader
        name={GetAlbumName(album)}
        note={isLoading ? '' : t('groupSettings:photosCount', {count: photos.length})}
        right={isAlbumLoaded ? <AlbumThreeDotMenu album={album} /> : <View style={styles.noMenu} />}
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
  // Keeps the title centered.
  noMenu: {width: 40},
  screen: {backgroundColor: NewPalette.black, flex: 1},
  waiting: {alignItems: 'center', flex: 1, justifyContent: 'center', padding: 32},
})
