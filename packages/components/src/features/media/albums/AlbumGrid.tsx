import ImagePlus from 'lucide-react-native/icons/image-plus'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {
  AllPhotosAlbumId,
  type CommunityAlbumRecord,
  type MediaRecord,
} from '@/model/media/mediaRecords'
import {MediaUtils} from '@/model/media/MediaUtils'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {ProfiledList} from '@/ui/lists/ProfiledList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {PhotoViewer} from '../viewer/PhotoViewer'
import {GetAlbumName} from './GetAlbumName'
import {PhotoThumbnail} from './PhotoThumbnail'
import {PhotoThumbnailMode} from './PhotoThumbnailMode'
import {UploadMediaPlaceholder} from './UploadMediaPlaceholder'
import {useAlbumUploader} from './useAlbumUploader'

type AlbumGridProps = {
  album?: CommunityAlbumRecord
  backgroundColor?: string
  mode: PhotoThumbnailMode
  onPhotoDeselected?: (photoId: string) => void
  /** When the photos are there to be looked at or to choose one. */
  onPhotoPressed?: (index: number, photo: MediaRecord) => void
  onPhotoSelected?: (photoId: string) => void
  /** In the order to show. */
  photos?: readonly MediaRecord[]
  selectedIds?: ReadonlySet<string>
}

const columns = 3
const gap = 8
const pageSize = 42
const addItem: MediaRecord = {photoId: 'addPhoto'}

/** What stands on the first screen loads first. */
const priorityAt = (index: number) => (index < 18 ? 'high' : index < 36 ? 'normal' : 'low')

/** The photos of an album, three in a row. */
export function AlbumGrid({
  album,
  backgroundColor = NewPalette.black,
  mode,
  onPhotoDeselected,
  onPhotoPressed,
  onPhotoSelected,
  photos = [],
  selectedIds,
}: AlbumGridProps) {
  const bar = useBottomBar()
  const {bottom: inset} = useSafeAreaInsets()
  const {t} = useTranslation()
  const {uploadMultiple} = useAlbumUploader()
  const [length, setLength] = useState(pageSize)
  const [openIndex, setOpenIndex] = useState(-1)
  const [width, setWidth] = useState(0)
  const isViewed = mode === PhotoThumbnailMode.VIEW
  const side = (width - (columns - 1) * gap) / columns

  if (!album) return null
  const shown = photos.slice(0, length)
  const addMedia = () => uploadMultiple({albumId: AllPhotosAlbumId, context: 'album'})

  const press = (index: number, photo: MediaRecord) => {
    if (isViewed) setOpenIndex(index)
    onPhotoPressed?.(index, photo)
  }

  const renderItem = ({index, item}: {index: number; item: MediaRecord}) => {
    const {photoId = ''} = item
    const size = {height: side, width: side}
    return (
      <View style={styles.cell}>
        {item === addItem ? (
          <UploadMediaPlaceholder {...size} color={NewPalette.white} onPress={addMedia} />
        ) : (
          <PhotoThumbnail
            mode={mode}
            number={index + 1}
            onDeselected={() => onPhotoDeselected?.(photoId)}
            onPress={() => press(index, item)}
            onSelected={() => onPhotoSelected?.(photoId)}
            priority={priorityAt(index)}
            recyclingKey={photoId}
            selected={selectedIds?.has(photoId)}
            style={size}
            testID={`album-photo-${index + 1}`}
            uri={MediaUtils.GetSquareUrl(item)}
            video={!!item.video}
          />
        )}
      </View>
    )
  }

  return (
    <View style={[styles.grid, {backgroundColor}]}>
      <View
        onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)}
        style={styles.measured}
      />
      {width === 0 ? (
        <View style={styles.unmeasured} />
      ) : (
        <ProfiledList
          ListFooterComponent={<View style={styles.footer} />}
          contentContainerStyle={styles.content}
          data={isViewed ? [...shown, addItem] : shown}
          extraData={selectedIds}
          keyExtractor={({photoId = ''}) => photoId}
          name="AlbumPhotos"
          // New photos come first, and into view. Otherwise the grid would open at its end: the tile that
          // adds photos is there before they are.
          maintainVisibleContentPosition={{disabled: true}}
          numColumns={columns}
          onEndReached={() => {
            if (photos.length > length) setLength(length + pageSize)
          }}
          onEndReachedThreshold={0.5}
          renderItem={renderItem}
        />
      )}
      {isViewed && (
        <View ref={bar} style={[styles.bar, {paddingBottom: inset || StyleConstants.SPACING}]}>
          <NewZorviButton
            IconLeft={ImagePlus}
            label={t('groupSettings:addMedia')}
            onPress={addMedia}
            size="large"
          />
        </View>
      )}
      <PhotoViewer
        onDismiss={() => setOpenIndex(-1)}
        state={{
          albumId: album.albumId ?? '',
          albumName: GetAlbumName(album),
          communityId: album.communityId ?? '',
          context: 'album',
          index: openIndex,
          photos,
        }}
        visible={openIndex >= 0}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {paddingHorizontal: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
  cell: {paddingBottom: gap, paddingHorizontal: gap / 2},
  // The outer columns' room stands outside the measured width.
  content: {paddingHorizontal: gap / 2},
  footer: {height: 48},
  grid: {flex: 1},
  measured: {marginHorizontal: gap},
  // The list's place, above the button.
  unmeasured: {flex: 1},
})
