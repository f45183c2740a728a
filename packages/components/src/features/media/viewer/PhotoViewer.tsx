import Trash from 'lucide-react-native/icons/trash'
import {useCallback, useEffect, useLayoutEffect, useRef, useState} from 'react'
import {Platform, StatusBar, StyleSheet, useWindowDimensions} from 'react-native'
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
  /** Runs once the person has confirmed, until it is done; the caller then passes the shorter list. */
  onDelete?: (media: MediaRecord) => Promise<void> | void
  onDismiss: () => void
  onStoriesShare?: (media: MediaRecord) => void
  state?: PhotoViewerState
  storiesShareEnabled?: MediaPredicate
  visible: boolean
}

/** Photos and videos on the full screen, one a page. */
export function PhotoViewer({visible, ...props}: PhotoViewerProps) {
  return (
    <NativeModal
      animationType="fade"
      backgroundColor={NewPalette.black}
      isFullBleed
      onDismiss={props.onDismiss}
      presentationStyle="fullScreen"
      hasNoInput
      visible={visible}
    >
      {visible && <Pages {...props} />}
    </NativeModal>
  )
}

const noPhotos: readonly MediaRecord[] = []

function Pages({
  deleteEnabled,
  onDelete,
  onDismiss,
  onStoriesShare,
  state = {},
  storiesShareEnabled,
}: Omit<PhotoViewerProps, 'visible'>) {
  const {albumName, index: firstIndex = 0, photos = noPhotos, ...place} = state
  const {width} = useWindowDimensions()
  const {t} = useTranslation()
  const list = useRef<FlatList<MediaRecord>>(null)
  const [shown, setShown] = useState({index: firstIndex, photoId: photos[firstIndex]?.photoId})
  // The question is about one photo, also when another person deletes it meanwhile.
  const [askedId, setAskedId] = useState<string>()
  const [deletingId, setDeletingId] = useState<string>()
  const [isOverlayVisible, setOverlayVisible] = useState(true)

  // Whoever looks at a photo goes on doing so while others add some; in place of one that is gone
  // comes the next.
  const found = photos.findIndex(({photoId}) => photoId === shown.photoId)
  const index = found < 0 ? Math.min(shown.index, photos.length - 1) : found
  const current = photos[index]
  if (found < 0 && current) setShown({index, photoId: current.photoId})

  const asked = askedId === undefined ? undefined : photos.find(({photoId}) => photoId === askedId)
  const isAsking = asked !== undefined
  const stopAsking = () => setAskedId(undefined)

  const listIndex = useRef(firstIndex)
  // On a turned phone the list keeps its distance in points, and stands at another photo until it has
  // followed: nobody has turned a page.
  const settledWidth = useRef(width)
  const standAtPhoto = useCallback(
    () => list.current?.scrollToOffset({animated: false, offset: listIndex.current * width}),
    [width],
  )
  useLayoutEffect(() => void standAtPhoto(), [standAtPhoto])
  useLayoutEffect(() => {
    if (index < 0 || index === listIndex.current) return
    listIndex.current = index
    list.current?.scrollToOffset({animated: false, offset: index * width})
  }, [index, width])
  useArrowKeys(!isAsking, pages => {
    const next = photos[index + pages]
    if (next) setShown({index: index + pages, photoId: next.photoId})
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
    if (!asked) return
    setDeletingId(askedId)
    try {
      await onDelete?.(asked)
    } finally {
      setDeletingId(undefined)
      // Whoever didn't wait for the answer may be asked about another one by now.
      setAskedId(current => (current === askedId ? undefined : current))
    }
  }

  return (
    <>
      <StatusBar barStyle="light-content" />
      <MobileHeader
        left={<BackButton color={NewPalette.white} onPress={onDismiss} />}
        maxWidth="100%"
        right={
          isEnabledFor(deleteEnabled, current) && (
            <SimpleIconButton
              Icon={Trash}
              accessibilityLabel={t('shared:delete')}
              color={NewPalette.white}
              onPress={() => setAskedId(current?.photoId)}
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
        // A browser turns the page by itself when the pages around it get another width.
        key={Platform.select({default: 'pages', web: `pages ${width}`})}
        keyExtractor={({photoId = ''}) => photoId}
        maxToRenderPerBatch={1}
        onScroll={({nativeEvent: {contentOffset, layoutMeasurement}}) => {
          // Phones round the two apart.
          if (Math.abs(layoutMeasurement.width - width) > 1) return
          const reached = Math.round(contentOffset.x / width)
          if (reached === listIndex.current) {
            settledWidth.current = width
            return
          }
          if (settledWidth.current !== width) {
            standAtPhoto()
            return
          }
          listIndex.current = reached
          setShown({index: reached, photoId: photos[reached]?.photoId})
        }}
        pagingEnabled
        ref={list}
        renderItem={({item}) => (
          <PhotoPage
            {...place}
            context={place.context ?? 'chat'}
            isBeside={item !== current}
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
        busy={isAsking && deletingId === askedId}
        onCancel={stopAsking}
        onConfirm={() => void remove()}
        onDismiss={stopAsking}
        variant={asked?.video ? 'video' : 'photo'}
        visible={isAsking}
      />
    </>
  )
}

const styles = StyleSheet.create({
  list: {backgroundColor: NewPalette.black, flex: 1},
  title: {color: NewPalette.white},
})
