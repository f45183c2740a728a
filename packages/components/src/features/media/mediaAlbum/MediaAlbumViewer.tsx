import ImagePlus from 'lucide-react-native/icons/image-plus'
import {useCallback, useMemo, useState} from 'react'
import {Pressable, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  type MediaAlbumReference,
  MediaAlbumUploadSource,
} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import type {MediaAlbumPermissions} from '@/model/media/mediaAlbum/useEventAlbumUserPermissions'
import {useMediaAlbumQuery} from '@/model/media/mediaAlbum/useMediaAlbumQuery'
import type {MediaRecord} from '@/model/media/mediaRecords'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {useDelayedIndicator} from '@/ui/buttons/useDelayedIndicator'
import {usePress} from '@/ui/buttons/usePress'
import {usePressGuard} from '@/ui/buttons/usePressGuard'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {BackButton} from '@/ui/layout/header/BackButton'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {LightPalette, NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MediaGrid} from '../grid/MediaGrid'
import {MediaAlbumCarousel} from './MediaAlbumCarousel'
import {albumColumns, useMediaAlbumGridItems} from './useMediaAlbumGridItems'
import {useMediaAlbumPicker} from './useMediaAlbumPicker'

type MediaAlbumViewerProps = MediaAlbumReference & {
  mediaGridContainerStyle?: StyleProp<ViewStyle>
  permissions: MediaAlbumPermissions
  style?: StyleProp<ViewStyle>
}

const context = 'MediaAlbumViewer'

/** An album's grid with a button to add media; pressing an entry opens it full-screen. */
export function MediaAlbumViewer({
  mediaGridContainerStyle,
  permissions,
  style,
  ...albumReference
}: MediaAlbumViewerProps) {
  const {albumId, albumName} = albumReference
  const logger = useLoggingService()
  const {t} = useTranslation()
  const {data, isError, isFetching, isPending, refetch} = useMediaAlbumQuery({albumId})
  const isBusy = useDelayedIndicator(isFetching)
  const [currentIndex, setCurrentIndex] = useState(0)
  const [isCarouselOpen, openCarousel, closeCarousel] = useZorviDialogState()
  const {isPicking, pickMedia} = useMediaAlbumPicker({
    ...albumReference,
    context,
    uploadSource: MediaAlbumUploadSource.MediaAlbum,
  })
  const bottomBar = useBottomBar()
  const count = data?.totalEntryCount ?? 0

  const openEntry = useCallback(
    ({photoId: mediaId}: MediaRecord, index: number) => {
      logger.logEvent(AnalyticsEvent.MediaAlbum_EntryPressed, {context, index, mediaId})
      setCurrentIndex(index)
      openCarousel()
    },
    [logger, openCarousel],
  )
  const {gridData, orderedEntries} = useMediaAlbumGridItems({
    albumId,
    entries: data?.entries,
    onPress: openEntry,
  })
  const addCell = useMemo(
    () => [{id: 'add-photo', render: () => <AddCell isBusy={isPicking} onPress={pickMedia} />}],
    [isPicking, pickMedia],
  )

  return (
    <View style={[styles.viewer, style]}>
      <View style={styles.header}>
        <BackButton color={NewPalette.white} />
        <View style={styles.texts}>
          {!isPending && (
            <>
              <ZorviTypography
                color={NewPalette.white}
                numberOfLines={2}
                role="heading"
                variant="title2-semibold"
              >
                {albumName}
              </ZorviTypography>
              {data && (
                <ZorviTypography color={NewPalette.white}>
                  {count > 0 ? t('shared:photosCount', {count}) : t('shared:addPhotos')}
                </ZorviTypography>
              )}
            </>
          )}
        </View>
        {isBusy && !isPending && <Spinner color={NewPalette.white} />}
      </View>
      {isPending ? (
        <View style={styles.waiting}>
          <Spinner color={NewPalette.white} size="large" />
        </View>
      ) : (
        <>
          <View style={styles.grid}>
            {isError && !data && (
              <RetryNote
                color={NewPalette.white}
                isBusy={isFetching}
                onRetry={() => void refetch()}
              />
            )}
            <MediaGrid
              contentContainerStyle={mediaGridContainerStyle}
              data={gridData}
              numColumns={albumColumns}
              trailingElements={addCell}
            />
          </View>
          <View ref={bottomBar}>
            <NewZorviButton
              IconLeft={ImagePlus}
              busy={isPicking}
              label={t('shared:addMedia')}
              onPress={pickMedia}
              size="large"
            />
          </View>
        </>
      )}
      <MediaAlbumCarousel
        {...albumReference}
        context={context}
        currentIndex={currentIndex}
        entries={orderedEntries}
        onDismiss={closeCarousel}
        permissions={permissions}
        visible={isCarouselOpen}
      />
    </View>
  )
}

function AddCell({isBusy, onPress}: {isBusy: boolean; onPress: () => void}) {
  const {t} = useTranslation()
  // Ignores a double press, which would open the picker twice.
  const press = usePress(onPress, usePressGuard())
  return (
    <Pressable
      accessibilityLabel={t('shared:addMedia')}
      onPress={isBusy ? undefined : press}
      role="button"
      style={styles.addCell}
    >
      {isBusy ? (
        <Spinner color={NewPalette.white} />
      ) : (
        <ImagePlus color={NewPalette.white} size={1.5 * StyleConstants.SPACING} />
      )}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  addCell: {
    alignItems: 'center',
    aspectRatio: 1,
    // The album's background is dark in both color schemes.
    backgroundColor: LightPalette.grey[950],
    borderRadius: StyleConstants.ROUNDNESS,
    justifyContent: 'center',
  },
  grid: {flex: 1},
  header: {alignItems: 'center', flexDirection: 'row', gap: StyleConstants.SPACING / 2},
  texts: {flex: 1},
  viewer: {gap: StyleConstants.SPACING},
  waiting: {alignItems: 'center', flex: 1, justifyContent: 'center'},
})
