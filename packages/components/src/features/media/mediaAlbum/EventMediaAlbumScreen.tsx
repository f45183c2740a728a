import {useRoute} from '@react-navigation/native'
import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {explainGoneEvent, isEventGone, useEventQuery} from '@/model/events/queries/useEventQuery'
import {NormalizedName} from '@/model/events/rules/eventTimes'
import {MediaAlbumEntityType} from '@/model/media/mediaAlbum/mediaAlbumRecords'
import {useEventAlbumUserPermissions} from '@/model/media/mediaAlbum/useEventAlbumUserPermissions'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {Spinner} from '@/ui/buttons/Spinner'
import {BackButton} from '@/ui/layout/header/BackButton'
import {DeletedNote} from '@/ui/layout/notes/DeletedNote'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {useDarkScreen} from '@/ui/layout/useDarkScreen'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {MediaAlbumViewer} from './MediaAlbumViewer'

/** An event's photos and videos. */
export function EventMediaAlbumScreen() {
  const {eventId} = useRoute<RouteOf<'EventMediaAlbumScreen'>>().params
  const insets = useSafeAreaInsets()
  useDarkScreen()
  const navigation = useZorviNavigation()
  const {data, error, isFetching, refetch} = useEventQuery(eventId)
  const isDeleted = isEventGone(error)
  const event = isDeleted ? undefined : data?.event
  const [isLoading, permissions] = useEventAlbumUserPermissions({event})
  const isAccessDenied = !isLoading && !permissions.read

  useEffect(() => {
    if (isAccessDenied) navigation.goToHome()
  }, [isAccessDenied, navigation])

  return (
    <View
      style={[
        styles.screen,
        {
          paddingBottom: insets.bottom + StyleConstants.SPACING,
          paddingLeft: insets.left + StyleConstants.SPACING,
          paddingRight: insets.right + StyleConstants.SPACING,
          paddingTop: insets.top + StyleConstants.SPACING,
        },
      ]}
    >
      {isLoading || isAccessDenied ? (
        <>
          <BackButton color={NewPalette.white} />
          <View style={styles.waiting}>
            {isDeleted ? (
              <DeletedNote color={NewPalette.white} {...explainGoneEvent(error)} />
            ) : !event && error ? (
              <RetryNote
                color={NewPalette.white}
                isBusy={isFetching}
                onRetry={() => void refetch()}
              />
            ) : (
              <Spinner color={NewPalette.white} size="large" />
            )}
          </View>
        </>
      ) : (
        <MediaAlbumViewer
          albumId={eventId}
          albumName={NormalizedName(event)}
          entityId={eventId}
          entityType={MediaAlbumEntityType.Event}
          permissions={permissions}
          style={styles.album}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  album: {flex: 1},
  screen: {alignItems: 'stretch', backgroundColor: NewPalette.black, flex: 1},
  waiting: {alignItems: 'center', flex: 1, justifyContent: 'center'},
})
