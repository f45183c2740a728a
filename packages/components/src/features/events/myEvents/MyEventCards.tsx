/*
 * Lists the user's upcoming or past events, with pending ones above the upcoming list. One hook
 * combines the two queries and drops upcoming events as they end, and both the skeleton and the
 * real list read from it, so they agree on what is loading or empty. The real list also attaches
 * listeners for the events it shows. Empty, loading and failed states share one component, which
 * reads the same events query again to tell them apart.
 */
import {useQueryClient} from '@tanstack/react-query'
import {useEffect, useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {eventEnd, type EventRecord} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {
  type MyEventsFilter,
  MyEventsQueryKey,
  useMyEventsQuery,
} from '@/model/events/queries/useMyEventsQuery'
import {HasEventEnded} from '@/model/events/rules/eventTimes'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {findLastPassed, useClock} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {DropShadow} from '@/ui/layout/DropShadow'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {Spacer} from '@/ui/layout/Spacer'
import {ProfiledList} from '@/ui/lists/ProfiledList'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {NewEventCard} from '../cards/NewEventCard'
import {LoadingCard} from '../cards/PureEventCard'
import {PendingEvents} from '../pending/PendingEvents'
import {useMyPendingEventsQuery} from '../queries/useMyPendingEventsQuery'

const cardHeight = 110
/**
 * A constant, so that the memos and effects depending on the events don't see a new array on each
 * render while there is no data.
 */
const noEvents: EventRecord[] = []
const skeletonCount = 6

type MyEventCardsProps = {filter: MyEventsFilter}

/**
 * The key remounts the list when the filter changes, so the scroll position and the shadow state
 * start afresh instead of carrying over from the other filter.
 */
export const MyEventCards = ({filter, isSkeleton}: MyEventCardsProps & {isSkeleton: boolean}) =>
  isSkeleton ? <SkeletonList filter={filter} /> : <CardList filter={filter} key={filter} />

const useMyEvents = (filter: MyEventsFilter) => {
  const own = useMyEventsQuery(filter)
  const pending = useMyPendingEventsQuery({enabled: filter === 'upcoming'})
  // Waits for both queries, since pending events appear above and would push the list down.
  const isWaiting = own.isLoading || pending.isLoading
  // The filter is checked again because a disabled query can still return cached data, which must
  // not put pending events above the past ones.
  const hasPending = filter === 'upcoming' && !isWaiting && !!pending.data?.pendingEvents?.length
  // While either query is loading the list stays empty, even if the user's own events have already
  // arrived.
  const events = useWithoutEnded((!isWaiting && own.data?.myEvents) || noEvents, filter)
  return {events, hasPending, isWaiting}
}

/** Removes events that end while the screen is open from the upcoming ones, and reloads the past ones. */
const useWithoutEnded = (events: EventRecord[], filter: MyEventsFilter) => {
  const queryClient = useQueryClient()
  // Past events have no ends to watch, so for that filter the clock gets an empty list and nothing
  // is removed.
  const ends = useMemo(
    () => (filter === 'upcoming' ? events.map(event => eventEnd(event)) : []),
    [events, filter],
  )
  // Serves as both the cutoff for the filter below and the trigger for the effect. It is an end
  // time rather than the current time, so it changes when an event ends and not with each tick.
  const lastEnd = useClock(now => findLastPassed(ends, now))
  // An event that leaves the upcoming list belongs in the past one, whose cached data is now
  // outdated. If that list isn't mounted, its query is only marked stale here and is fetched when
  // it is next shown.
  useEffect(() => {
    if (lastEnd) void queryClient.invalidateQueries({queryKey: MyEventsQueryKey('past')})
  }, [lastEnd, queryClient])
  // Compares strictly, so the event that ends exactly at `lastEnd` goes too. With a `lastEnd` of
  // 11:00, events ending at 10:00 and 11:00 are removed and one ending at 12:00 stays. Without a
  // `lastEnd` the same array is returned, which keeps the effects that depend on it from running
  // again.
  return useMemo(
    () => (lastEnd ? events.filter(event => eventEnd(event) > lastEnd) : events),
    [events, lastEnd],
  )
}

function SkeletonList({filter}: MyEventCardsProps) {
  const {events, hasPending, isWaiting} = useMyEvents(filter)
  if (!events.length && !hasPending) return <NoEvents filter={filter} isWaiting={isWaiting} />
  return (
    <View style={styles.outline}>
      {events.slice(0, skeletonCount).map(({eventId}) => (
        <LoadingCard height={cardHeight} key={eventId} />
      ))}
    </View>
  )
}

/** Pending events, followed by the user's events. */
function CardList({filter}: MyEventCardsProps) {
  const {bottom} = useSafeAreaInsets()
  const [isScrolled, setIsScrolled] = useState(false)
  const {events, hasPending, isWaiting} = useMyEvents(filter)
  const openEvent = useOpenEvent()
  // Gets the filtered events, so the listeners are set up again whenever an event is removed or
  // the list is reloaded.
  useEventChangeListeners(events)
  return (
    <View style={styles.area}>
      <ProfiledList
        ItemSeparatorComponent={Spacer}
        ListEmptyComponent={<NoEvents filter={filter} isWaiting={isWaiting} />}
        ListHeaderComponent={hasPending ? PendingHeader : undefined}
        contentContainerStyle={{paddingBottom: 100 + bottom}}
        data={events}
        keyExtractor={({eventId = ''}) => eventId}
        name="MyEvents"
        onScroll={({nativeEvent}) => setIsScrolled(nativeEvent.contentOffset.y > 0)}
        renderItem={({index, item: {communityId, eventId = ''}}) => (
          <NewEventCard
            eventId={eventId}
            height={cardHeight}
            onPress={() => openEvent(communityId, eventId)}
            testID={`my-event-card-${index + 1}`}
          />
        )}
        showsVerticalScrollIndicator={false}
        testID={TestId.Events_ScrollView}
      />
      <DropShadow visible={isScrolled} />
    </View>
  )
}

/**
 * Listens to the groups' profiles, which change when an event is rescheduled, and to upcoming personal events,
 * which have no group. The list is then fetched again.
 */
const useEventChangeListeners = (events: readonly EventRecord[]) => {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  useEffect(() => {
    // The set attaches one listener per group, however many of its events are listed.
    for (const communityId of new Set(events.map(event => event.communityId ?? ''))) {
      dispatch(CommunityProfilesFirebase.AttachCommunityProfileListener(communityId, queryClient))
    }
    for (const event of events) {
      // Events of a group are covered by the loop above. Personal events need a listener of their
      // own, unless they have ended.
      if (event.communityId || !event.eventId || HasEventEnded(event)) continue
      dispatch(EventsFirebase.AttachEventListener(event.eventId, queryClient))
    }
  }, [dispatch, events, queryClient])
}

/**
 * Defined outside the list so that its identity is stable. An inline component would be a new type
 * on each render and would remount the pending events.
 */
const PendingHeader = () => (
  <View style={styles.pending}>
    <PendingEvents context="myEvents" />
  </View>
)

const useOpenEvent = () => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  // Personal events have no group to open them in, so they go to a separate details screen.
  return (communityId: string | undefined, eventId: string) => {
    logger.logEvent(AnalyticsEvent.EVENTS_CONTENT_TAPPED, {context: 'MyEvents', eventId})
    if (communityId) navigation.goToEvent({communityId, eventId, push: true})
    else navigation.goToMyEvents_EventDetails({eventId})
  }
}

function NoEvents({filter, isWaiting}: {filter: MyEventsFilter; isWaiting: boolean}) {
  const {t} = useTranslation()
  // Uses the same query as the list, so it shares that result, and a retry here updates the list
  // as well.
  const {data, isError, isFetching, refetch} = useMyEventsQuery(filter)
  // Data wins over errors: a failed reload with an empty list in the cache still shows the zero
  // state. Without data, the retry note appears only once fetching has stopped, and pressing it
  // brings the spinner back.
  if (isWaiting || !data) {
    return !isWaiting && isError && !isFetching ? (
      <RetryNote onRetry={() => void refetch()} />
    ) : (
      <>
        <Spinner size="large" />
        <SlowLoadingNote />
      </>
    )
  }
  // The filter is part of the translation key, as in `upcomingEventsZeroStateTitle`, so a new
  // filter value needs matching texts.
  return (
    <View style={styles.empty}>
      <ZorviCard style={styles.emptyCard}>
        <ZorviTypography align="center" variant="title2-bold">
          {t(`events:${filter}EventsZeroStateTitle`)}
        </ZorviTypography>
        <ZorviTypography align="center">{t(`events:${filter}EventsZeroStateBody`)}</ZorviTypography>
      </ZorviCard>
    </View>
  )
}

const styles = StyleSheet.create({
  area: {flex: 1},
  empty: {padding: StyleConstants.SPACING},
  emptyCard: {alignItems: 'center', gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  outline: {gap: StyleConstants.SPACING},
  pending: {gap: StyleConstants.SPACING, paddingVertical: StyleConstants.SPACING},
})
