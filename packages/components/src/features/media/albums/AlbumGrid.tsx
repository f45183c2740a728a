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
  /** Called in the modes that open or select a single photo. */
  onPhotoPressed?: (index: number, photo: MediaRecord) => void
  onPhotoSelected?: (photoId: string) => void
  /** In display order. */
  photos?: readonly MediaRecord[]
  selectedIds?: ReadonlySet<string>
}

const columns = 3
const gap = 8
const pageSize = 42
const addItem: MediaRecord = {photoId: 'addPhoto'}

/** Loads the photos on the first screen first. */
const priorityAt = (index: number) => (index < 18 ? 'high' : index < 36 ? 'normal' : 'low')

/** An album's photos in three columns. */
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
  const bottomBar = useBottomBar()
  const {bottom: inset} = useSafeAreaInsets()
  const {t} = useTranslation()
  const {isPicking, uploadMultiple} = useAlbumUploader()
  const [visibleCount, setVisibleCount] = useState(pageSize)
  const [openIndex, setOpenIndex] = useState(-1)
  const [width, setWidth] = useState(0)
  const isViewMode = mode === PhotoThumbnailMode.VIEW
  const cellSize = (width - (columns - 1) * gap) / columns

  if (!album) return null
  const visiblePhotos = photos.slice(0, visibleCount)
  const addMedia = () => uploadMultiple({albumId: AllPhotosAlbumId, context: 'album'})

  const press = (index: number, photo: MediaRecord) => {
    if (isViewMode) setOpenIndex(index)
    onPhotoPressed?.(index, photo)
  }

  const renderItem = ({index, item}: {index: number; item: MediaRecord}) => {
    const {photoId = ''} = item
    const size = {height: cellSize, width: cellSize}
    return (
      <View style={styles.cell}>
        {item === addItem ? (
          <UploadMediaPlaceholder
            {...size}
            color={NewPalette.white}
            isBusy={isPicking}
            onPress={addMedia}
          />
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
            uri={MediaUtils.GetSquareUrl(item, cellSize)}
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
          data={isViewMode ? [...visiblePhotos, addItem] : visiblePhotos}
          extraData={selectedIds}
          keyExtractor={({photoId = ''}) => photoId}
          name="AlbumPhotos"
          // Disabled so that new photos, which come first, scroll into view. Otherwise the grid
          // would open at its end, because the "add" tile is rendered before the photos load.
          maintainVisibleContentPosition={{disabled: true}}
          numColumns={columns}
          onEndReached={() => {
            if (photos.length > visibleCount) setVisibleCount(visibleCount + pageSize)
          }}
          onEndReachedThreshold={0.5}
          renderItem={renderItem}
        />
      )}
      {isViewMode && (
        <View
          ref={bottomBar}
          style={[styles.bottomBar, {paddingBottom: inset || StyleConstants.SPACING}]}
        >
          <NewZorviButton
            IconLeft={ImagePlus}
            busy={isPicking}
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
  bottomBar: {paddingHorizontal: StyleConstants.SPACING, paddingTop: StyleConstants.SPACING},
  cell: {paddingBottom: gap, paddingHorizontal: gap / 2},
  // Each cell has half a gap on both sides, which would inset the outer columns.
  content: {paddingHorizontal: gap / 2},
  footer: {height: 48},
  grid: {flex: 1},
  measured: {marginHorizontal: gap},
  // Reserves the list's space above the button.
  unmeasured: {flex: 1},
})
