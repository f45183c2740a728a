import Trash from 'lucide-react-native/icons/trash'
import {useCallback, useEffect, useLayoutEffect, useRef, useState} from 'react'
import {
  type GestureResponderEvent,
  Platform,
  StatusBar,
  StyleSheet,
  useWindowDimensions,
} from 'react-native'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {FlatList} from '@/ui/lists/FlatList'
import {NewPalette} from '@/ui/look/palette'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {ConfirmDeletionModal} from './ConfirmDeletionModal'
import {type MediaPredicate, isEnabledFor} from './mediaPredicate'
import {PhotoPage} from './PhotoPage'
import type {PhotoViewerState} from './PhotoViewerState'
import {useArrowKeys} from './useArrowKeys'

type PhotoViewerProps = {
  deleteEnabled?: MediaPredicate
  /**
   * Called after the user confirms. The dialog stays open until it resolves; the caller then passes
   * the photos without the deleted one.
   */
  onDelete?: (media: MediaRecord) => Promise<void> | void
  onDismiss: () => void
  onStoriesShare?: (media: MediaRecord) => void
  state?: PhotoViewerState
  storiesShareEnabled?: MediaPredicate
  visible: boolean
}

/** A full-screen viewer with one photo or video per page. */
export function PhotoViewer({visible, ...props}: PhotoViewerProps) {
  return (
    <NativeModal
      animationType="fade"
      backgroundColor={NewPalette.black}
      isFullBleed
      onDismiss={props.onDismiss}
      presentationStyle="fullScreen"
      closesWithScreen
      visible={visible}
    >
      {visible && <Pages {...props} />}
    </NativeModal>
  )
}

const noPhotos: readonly MediaRecord[] = []

/** Android's list takes a sideways pinch for a swipe and cancels the zoom, so two fingers don't scroll it. */
const usePinchableList = () => {
  const [isPinching, setIsPinching] = useState(false)
  if (Platform.OS !== 'android') return undefined
  const countFingers = ({nativeEvent}: GestureResponderEvent) =>
    setIsPinching(nativeEvent.touches.length > 1)
  return {
    onTouchCancel: countFingers,
    onTouchEnd: countFingers,
    onTouchStart: countFingers,
    scrollEnabled: !isPinching,
  }
}

function Pages({
  deleteEnabled,
  onDelete,
  onDismiss,
  onStoriesShare,
  state = {},
  storiesShareEnabled,
}: Omit<PhotoViewerProps, 'visible'>) {
  const {albumName, index: firstIndex = 0, photos = noPhotos, ...viewerContext} = state
  const {width} = useWindowDimensions()
  const {t} = useTranslation()
  const list = useRef<FlatList<MediaRecord>>(null)
  const pinchableList = usePinchableList()
  const [displayed, setDisplayed] = useState({
    index: firstIndex,
    photoId: photos[firstIndex]?.photoId,
  })
  // Stored by id: another user may change the list while the dialog is open.
  const [photoToDeleteId, setPhotoToDeleteId] = useState<string>()
  const [deletingId, setDeletingId] = useState<string>()
  const [isOverlayVisible, setOverlayVisible] = useState(true)

  // Follows the current photo by id when the list changes. If it was deleted, shows the next one.
  const found = photos.findIndex(({photoId}) => photoId === displayed.photoId)
  const index = found < 0 ? Math.min(displayed.index, photos.length - 1) : found
  const current = photos[index]
  if (current && found !== displayed.index) setDisplayed({index, photoId: current.photoId})

  const photoToDelete =
    photoToDeleteId === undefined
      ? undefined
      : photos.find(({photoId}) => photoId === photoToDeleteId)
  const isConfirming = photoToDelete !== undefined
  const closeConfirmation = () => setPhotoToDeleteId(undefined)

  const listIndex = useRef(firstIndex)
  // After a rotation, the list keeps its offset in points and shows another photo until it has
  // scrolled. Ignores those scroll events: the user hasn't changed the page.
  const settledWidth = useRef(width)
  const scrollToCurrentPhoto = useCallback(
    () => list.current?.scrollToOffset({animated: false, offset: listIndex.current * width}),
    [width],
  )
  useLayoutEffect(() => void scrollToCurrentPhoto(), [scrollToCurrentPhoto])
  useLayoutEffect(() => {
    if (index < 0 || index === listIndex.current) return
    listIndex.current = index
    list.current?.scrollToOffset({animated: false, offset: index * width})
  }, [index, width])
  useArrowKeys(!isConfirming, pages => {
    const next = photos[index + pages]
    if (next) setDisplayed({index: index + pages, photoId: next.photoId})
  })

  const isEmpty = photos.length === 0
  const close = useRef(onDismiss)
  useLayoutEffect(() => {
    close.current = onDismiss
  })
  useEffect(() => {
    if (isEmpty) close.current()
  }, [isEmpty])

  const remove = async () => {
    if (!photoToDelete) return
    setDeletingId(photoToDeleteId)
    try {
      await onDelete?.(photoToDelete)
    } finally {
      setDeletingId(undefined)
      // The user may have opened the dialog for another photo meanwhile.
      setPhotoToDeleteId(id => (id === photoToDeleteId ? undefined : id))
    }
  }

  return (
    <>
      {Platform.OS === 'android' && <StatusBar barStyle="light-content" />}
      <MobileHeader
        left={<BackButton color={NewPalette.white} onPress={onDismiss} />}
        maxWidth="100%"
        right={
          isEnabledFor(deleteEnabled, current) && (
            <SimpleIconButton
              Icon={Trash}
              accessibilityLabel={t('shared:delete')}
              color={NewPalette.white}
              onPress={() => setPhotoToDeleteId(current?.photoId)}
              size={24}
            />
          )
        }
        title={albumName}
        titleStyle={styles.title}
        transparent
        visible={isOverlayVisible}
      />
      <FlatList
        {...pinchableList}
        data={photos}
        extraData={isOverlayVisible}
        getItemLayout={(_, position) => ({
          index: position,
          length: width,
          offset: width * position,
        })}
        horizontal
        initialNumToRender={1}
        initialScrollIndex={Math.max(index, 0)}
        // Remounts the list in browsers, which otherwise scroll to another page when the pages'
        // width changes.
        key={Platform.select({default: 'pages', web: `pages ${width}`})}
        keyExtractor={({photoId = ''}) => photoId}
        maxToRenderPerBatch={1}
        // Android runs scroll commands before it applies the new layout, and stops at the end of the old one.
        onContentSizeChange={Platform.OS === 'android' ? scrollToCurrentPhoto : undefined}
        onScroll={({nativeEvent: {contentOffset, layoutMeasurement}}) => {
          // iOS and Android round the two widths differently.
          if (Math.abs(layoutMeasurement.width - width) > 1) return
          const reached = Math.round(contentOffset.x / width)
          if (reached === listIndex.current) {
            settledWidth.current = width
            return
          }
          if (settledWidth.current !== width) {
            scrollToCurrentPhoto()
            return
          }
          listIndex.current = reached
          setDisplayed({index: reached, photoId: photos[reached]?.photoId})
        }}
        pagingEnabled
        ref={list}
        renderItem={({item}) => (
          <PhotoPage
            {...viewerContext}
            context={viewerContext.context ?? 'chat'}
            isOffScreen={item !== current}
            media={item}
            onDismiss={onDismiss}
            onStoriesShare={onStoriesShare}
            setOverlayVisible={setOverlayVisible}
            storiesShareEnabled={storiesShareEnabled}
            visible={isOverlayVisible}
          />
        )}
        scrollEventThrottle={16}
        showsHorizontalScrollIndicator={false}
        style={styles.list}
        windowSize={3}
      />
      <ConfirmDeletionModal
        busy={isConfirming && deletingId === photoToDeleteId}
        onCancel={closeConfirmation}
        onConfirm={() => void remove()}
        onDismiss={closeConfirmation}
        variant={photoToDelete?.video ? 'video' : 'photo'}
        visible={isConfirming}
      />
    </>
  )
}

const styles = StyleSheet.create({
  list: {backgroundColor: NewPalette.black, flex: 1},
  title: {color: NewPalette.white},
})
