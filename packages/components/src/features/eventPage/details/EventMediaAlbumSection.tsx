import ImagePlus from 'lucide-react-native/icons/image-plus'
import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {MediaGrid} from '@/features/media/grid/MediaGrid'
import {
  albumColumns,
  useMediaAlbumGridItems,
} from '@/features/media/mediaAlbum/useMediaAlbumGridItems'
import {useMediaAlbumPicker} from '@/features/media/mediaAlbum/useMediaAlbumPicker'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {NormalizedName} from '@/model/events/rules/eventTimes'
import {
  MediaAlbumEntityType,
  MediaAlbumUploadSource,
} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import {useEventAlbumUserPermissions} from '@/model/media/mediaAlbum/useEventAlbumUserPermissions'
import {useMediaAlbumQuery} from '@/model/media/mediaAlbum/useMediaAlbumQuery'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {lineTouchTarget} from '@/ui/look/touchTarget'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** The latest photos and videos of the event's album, for users who may see it. */
export function EventMediaAlbumSection({communityId}: {communityId: string}) {
  const [{event, eventId}] = useContext(ActiveEventContext)
  const [isLoading, {read}] = useEventAlbumUserPermissions({event})
  const {isMember} = useEventViewer()
  if (isLoading) return isMember && <View style={styles.awaited} />
  return read && <Album communityId={communityId} eventId={eventId} />
}

function Album({communityId, eventId}: {communityId: string; eventId: string}) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const [{event}] = useContext(ActiveEventContext)
  const {data, isFetched} = useMediaAlbumQuery({albumId: eventId, limit: albumColumns})
  const {t} = useTranslation()
  const {isPicking, pickMedia} = useMediaAlbumPicker({
    albumId: eventId,
    albumName: NormalizedName(event),
    context: 'EventMediaAlbumSection',
    entityId: eventId,
    entityType: MediaAlbumEntityType.Event,
    uploadSource: MediaAlbumUploadSource.MediaAlbum,
  })
  const openAlbum = () => {
    logger.logEvent(AnalyticsEvent.Events_GoToMediaAlbum, {
      albumId: data?.album?.id ?? eventId,
      eventId,
    })
    navigation.goToEvent_MediaAlbum({communityId, eventId})
  }
  const {gridData: items} = useMediaAlbumGridItems({
    albumId: eventId,
    entries: data?.entries,
    onPress: openAlbum,
  })
  const count = data?.totalEntryCount ?? 0
  if (!isFetched) return <View style={styles.awaited} />
  return (
    <View style={styles.section}>
      <View style={styles.header}>
        <ZorviTypography role="heading" variant="title2-semibold">
          {t('shared:album')}
        </ZorviTypography>
        {items.length > 0 && (
          <ZorviTypography
            color={NewPalette.secondary.base}
            onPress={openAlbum}
            role="button"
            style={lineTouchTarget}
            variant="body1-medium"
          >
            {count > albumColumns ? t('shared:viewAllWithCount', {count}) : t('shared:viewAll')}
          </ZorviTypography>
        )}
      </View>
      {items.length > 0 ? (
        <MediaGrid data={items.slice(0, albumColumns)} numColumns={albumColumns} />
      ) : (
        <NewZorviButton
          IconLeft={ImagePlus}
          busy={isPicking}
          label={t('shared:addMedia')}
          mode="outlined"
          onPress={() => void pickMedia()}
          size="medium"
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  // The height of the section for an empty album, to avoid a layout shift.
  awaited: {height: 85},
  header: {alignItems: 'center', flexDirection: 'row', justifyContent: 'space-between'},
  section: {gap: 12},
})
