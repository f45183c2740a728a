import {Platform, StatusBar, StyleSheet, View} from 'react-native'
import {AllPhotosAlbumId, type MediaRecord} from '@/model/media/mediaRecords'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {AlbumGrid} from './AlbumGrid'
import {PhotoThumbnailMode} from './PhotoThumbnailMode'
import {useAlbum} from './useAlbum'
import {useAlbumPhotos} from './useAlbumPhotos'

type EditPhotoFromAlbumModalProps = {
  /** The selected photo is being uploaded for the form. */
  busy?: boolean
  onDismiss: () => void
  onSelectedPhoto: (index: number, photo: MediaRecord) => void
  visible: boolean
}

/** Lets the user select a photo from the group's album for a form. */
export function EditPhotoFromAlbumModal({
  busy = false,
  onDismiss,
  onSelectedPhoto,
  visible,
}: EditPhotoFromAlbumModalProps) {
  const {t} = useTranslation()
  const album = useAlbum(AllPhotosAlbumId)
  const photos = useAlbumPhotos({albumId: AllPhotosAlbumId, enabled: visible})
  const pictures = photos.filter(({video}) => !video)
  return (
    <NativeModal
      backgroundColor={NewPalette.black}
      closeButton
      closeButtonColor={NewPalette.white}
      horizontalSeparator={false}
      onDismiss={onDismiss}
      subText={t('groupSettings:photosCount', {count: pictures.length})}
      title={t('groupSettings:groupAlbum')}
      titleColor={NewPalette.white}
      visible={visible}
    >
      {/* On iOS the sheet starts below the status bar. */}
      {visible && Platform.OS === 'android' && <StatusBar barStyle="light-content" />}
      {visible && (
        <AlbumGrid
          album={album}
          mode={PhotoThumbnailMode.CHOOSE_ONE}
          onPhotoPressed={onSelectedPhoto}
          photos={pictures}
        />
      )}
      {busy && (
        <View style={styles.busyOverlay}>
          <Spinner color={NewPalette.white} size="large" />
        </View>
      )}
    </NativeModal>
  )
}

const styles = StyleSheet.create({
  busyOverlay: {
    ...StyleSheet.absoluteFill,
    alignItems: 'center',
    backgroundColor: '#00000099',
    justifyContent: 'center',
  },
})
