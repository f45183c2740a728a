import ArrowDownToLine from 'lucide-react-native/icons/arrow-down-to-line'
import CalendarDays from 'lucide-react-native/icons/calendar-days'
import {useContext, useEffect, useEffectEvent, useMemo, useRef, useState} from 'react'
import {Platform, StyleSheet, View} from 'react-native'
import {ScreenTitle} from '@/features/groups/ScreenTitle'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {eventEnd, type EventRecord} from '@/model/events/eventRecords'
import {
  type CommunityEventsPage,
  useCommunityEventsQuery,
} from '@/model/events/queries/useCommunityEventsQuery'
import {startOfDay, startOfMonth} from '@/model/time/dates'
import {findLastPassed, useClock, useDeviceTimezone} from '@/model/time/useClock'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {useGroupVersionCheck} from '@/model/groups/useGroupVersionCheck'
import {useCountVisits} from '@/model/groups/visits/lastVisits'
import {useNewBadging} from '@/model/groups/visits/useNewBadging'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {useDebouncedText} from '@/ui/inputs/useDebouncedText'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {Spacer} from '@/ui/layout/Spacer'
import {ProfiledList} from '@/ui/lists/ProfiledList'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import type {EventPressTiming} from '../cards/eventPressTiming'
import {usePendingCommunityEventsQuery} from '../queries/usePendingCommunityEventsQuery'
import {buildEventList, type EventListItem, keyOfItem} from './buildEventList'
import {EventListRow} from './EventListRow'
import {EventsCalendarView} from './EventsCalendarView'
import {EventsFilter} from './EventsFilter'
import {NoEventsYet} from './NoEventsYet'
import {useOlderEvents} from './useOlderEvents'
import {useScrolledList} from './useScrolledList'

/** The group's events. Opens at the current or next event, with past events above. */
export function InfiniteEventCardList({focused}: {focused: boolean}) {
  const {communityId} = useContext(CommunityContext)
  const {data, isError, isFetching, isStale, refetch} = useCommunityEventsQuery({communityId})
  const refresh = useEffectEvent(() => {
    if (data && isStale) void refetch({cancelRefetch: false})
  })
  // Tabs stay mounted, and hosts change their events meanwhile.
  useEffect(() => {
    if (focused) refresh()
  }, [focused])
  useCountVisits('events', communityId, focused)
  useGroupVersionCheck('eventsTab', useCommunityStateQuery({communityId}).data)
  if (data) return <LoadedList key={communityId} pages={data.pages} />
  return isError && !isFetching ? (
    <RetryNote onRetry={() => void refetch()} style={styles.waiting} />
  ) : (
    <View style={styles.waiting}>
      <Spinner size="large" />
      <SlowLoadingNote />
    </View>
  )
}

const useOpenEvent = (communityId: string) => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  return (eventId: string, bucket: EventPressTiming) => {
    logger.logEvent(AnalyticsEvent.EVENTS_CONTENT_TAPPED, {bucket, context: 'GroupEvents', eventId})
    navigation.goToEvent({communityId, eventId, push: true})
  }
}

type LoadedListProps = {pages: readonly CommunityEventsPage[]}

/** Doesn't depend on `focused`, which would re-render all rows whenever the tab opens or closes. */
function LoadedList({pages}: LoadedListProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {height} = useContentDimensions()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const [typedText, setTypedText] = useState('')
  const [isCalendarVisible, setIsCalendarVisible] = useState(false)
  const searchText = useDebouncedText(typedText, 1000)
  const pendingCount =
    usePendingCommunityEventsQuery({communityId, enabled: true, logger}).data?.length ?? 0
  const events = useMemo(() => pages.flatMap(page => page.events), [pages])
  // Updates the sections when an event starts or ends while the tab stays open.
  const startAndEndTimes = useMemo(() => events.flatMap(startAndEnd), [events])
  const now = useClock(time => Math.max(startOfDay(time), findLastPassed(startAndEndTimes, time)))
  const timezone = useDeviceTimezone()
  const currentMonth = useClock(time => startOfMonth(time))
  const {defaultScrollIndex, items, stickyIndices} = useMemo(
    () => buildEventList({pages, pendingCount, searchText, timezone}, now),
    [now, pages, pendingCount, searchText, timezone],
  )
  const {clearNewBadge, newContentIds} = useNewBadging({
    allContent: events,
    communityId,
    screen: 'events',
  })
  const openEvent = useOpenEvent(communityId)
  const scrolled = useScrolledList({defaultScrollIndex, items, searchText})
  const hasEverHadEvents = !!communityProfile?.latestEventCreationTimestamp
  const older = useOlderEvents(communityId, items, scrolled)

  const showCalendar = (visible: boolean) => {
    if (visible === isCalendarVisible) return
    logger.logEvent(AnalyticsEvent.EventCalendar_Toggled, {visible})
    setIsCalendarVisible(visible)
  }
  const handleDrag = () => {
    showCalendar(false)
    scrolled.clearPickedTime()
  }

  const isPointerOverList = useRef(false)
  const isWeb = Platform.OS === 'web'
  return (
    <View style={styles.screen}>
      <View style={styles.top}>
        <ScreenTitle
          centerElement={
            <View style={styles.calendarToggle}>
              <ZorviIconButton
                accessibilityLabel={t('events:calendar')}
                aria-expanded={isCalendarVisible}
                backgroundColor="transparent"
                Icon={CalendarDays}
                iconColor={isCalendarVisible ? NewPalette.secondary.base : NewPalette.fg}
                onPress={() => showCalendar(!isCalendarVisible)}
                testID="Events_CalendarToggle"
              />
            </View>
          }
          screen="events"
        />
        <EventsCalendarView
          // Remounts the calendar at the current month when a new one starts or the time zone changes.
          key={`${timezone} ${currentMonth}`}
          onChangeDate={scrolled.pickTime}
          onDismiss={() => showCalendar(false)}
          visible={isCalendarVisible}
        />
        {!isCalendarVisible && <EventsFilter onChange={setTypedText} value={typedText} />}
      </View>
      <View
        onPointerEnter={() => (isPointerOverList.current = true)}
        onPointerLeave={() => (isPointerOverList.current = false)}
        onTouchMove={isWeb ? handleDrag : undefined}
        style={styles.list}
      >
        <ProfiledList
          ItemSeparatorComponent={Gap}
          ListFooterComponent={
            <View style={{minHeight: height / 3}}>
              {!searchText && communityProfile && !hasEverHadEvents && (
                <NoEventsYet communityId={communityId} />
              )}
            </View>
          }
          data={items}
          getItemType={getItemType}
          initialScrollIndex={defaultScrollIndex}
          keyboardDismissMode="on-drag"
          keyExtractor={keyOfItem}
          name="GroupEvents"
          // React Native Web doesn't call `onScrollBeginDrag`.
          onScroll={() => {
            if (isWeb && isPointerOverList.current) handleDrag()
          }}
          onScrollBeginDrag={handleDrag}
          onViewableItemsChanged={scrolled.handleViewableItemsChanged}
          ref={scrolled.list}
          renderItem={({item}: {item: EventListItem}) => (
            <EventListRow
              isNew={item.kind === 'event' && newContentIds.has(item.eventId)}
              item={item}
              loadMore={hasEverHadEvents && older.hasMore ? () => void older.load() : undefined}
              isLoadingMore={older.isLoading}
              onPress={(eventId, timing) => {
                clearNewBadge(eventId)
                openEvent(eventId, timing)
              }}
            />
          )}
          showsVerticalScrollIndicator={isWeb}
          stickyHeaderIndices={stickyIndices}
          testID={TestId.Events_ScrollView}
          viewabilityConfig={fullyVisible}
        />
        {!isCalendarVisible && !scrolled.isPresentShown && (
          <View style={styles.today}>
            <NewZorviButton
              color={NewPalette.fg}
              IconLeft={ArrowDownToLine}
              label={t('shared:today')}
              onPress={() => {
                logger.logEvent(AnalyticsEvent.Events_JumpToToday)
                scrolled.clearPickedTime()
                scrolled.scrollTo(defaultScrollIndex, true)
              }}
              testID={TestId.Events_ResetScroll}
            />
          </View>
        )}
      </View>
    </View>
  )
}

const startAndEnd = (event: EventRecord) => [event.timestamp ?? 0, eventEnd(event)]

/**
 * FlashList estimates the height of new rows from others of the same type, and jumps if the estimate is
 * wrong. Rows of the same height therefore share a type.
 */
const getItemType = ({kind}: EventListItem) => (kind === 'day' ? 'section' : kind)

const fullyVisible = {itemVisiblePercentThreshold: 100}

const Gap = () => <Spacer size={8} />

const styles = StyleSheet.create({
  calendarToggle: {alignItems: 'flex-end', flex: 1, paddingRight: 8},
  list: {flex: 1},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
  today: {
    alignItems: 'center',
    bottom: StyleConstants.SPACING,
    left: 0,
    pointerEvents: 'box-none',
    position: 'absolute',
    right: 0,
  },
  top: {
    alignSelf: 'center',
    flexShrink: 1,
    gap: 8,
    maxWidth: StyleConstants.BREAKPOINT_XS,
    padding: StyleConstants.SPACING,
    paddingBottom: 8,
    width: '100%',
  },
  waiting: {...ViewStyles.Centered, backgroundColor: NewPalette.bg},
})
