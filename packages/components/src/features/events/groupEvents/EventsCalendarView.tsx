import {useIsFocused} from '@react-navigation/native'
import ChevronLeft from 'lucide-react-native/icons/circle-chevron-left'
import ChevronRight from 'lucide-react-native/icons/circle-chevron-right'
import {useContext, useEffect, useEffectEvent, useMemo, useRef, useState} from 'react'
import {Animated, ScrollView, StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useCommunityEventsQuery} from '@/model/events/queries/useCommunityEventsQuery'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {createDateFormat, formatMonthAndYear} from '@/model/time/dateFormats'
import {addMonths, dayText, startOfDayText, startOfMonth, toClockTime} from '@/model/time/dates'
import {DAY} from '@/model/time/durations'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviIconButton} from '@/ui/buttons/ZorviIconButton'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {hiddenStyle} from '@/ui/look/hiddenStyle'
import {ViewStyles} from '@/ui/look/viewStyles'
import {weekdayWidth} from '@/ui/look/weekdayWidth'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MonthPages, type MonthPagesHandle} from './MonthPages'

type EventsCalendarViewProps = {
  /** The list scrolls to the first event after this time. */
  onChangeDate: (time: number) => void
  onDismiss: () => void
  visible: boolean
}

const height = 300

/** Loads older events until the calendar has all events of the visible and the previous month. */
const useEventsOfMonth = (communityId: string, month: number, visible: boolean) => {
  const query = useCommunityEventsQuery({communityId, enabled: false})
  const {data, fetchNextPage, hasNextPage, isFetchingNextPage, isRefetching} = query
  const oldest = data?.pages.at(-1)?.firstTimestamp ?? 0
  const loadOlder = useEffectEvent(() => {
    // TanStack Query can't fetch another page during a refetch.
    const isBusy = isFetchingNextPage || isRefetching
    if (isBusy || !hasNextPage || oldest <= addMonths(month, -1)) return
    void fetchNextPage({cancelRefetch: false})
  })
  // A failed request changes none of these values, so it is retried only when the month changes or the
  // calendar opens.
  useEffect(() => {
    if (visible) loadOlder()
  }, [isRefetching, month, oldest, visible])
  return data?.pages
}

/**
 * A calendar above the event list. Days with events are marked, and pressing a day scrolls the list there.
 */
export function EventsCalendarView({onChangeDate, onDismiss, visible}: EventsCalendarViewProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const {communityId} = useContext(CommunityContext)
  const pagesHandle = useRef<MonthPagesHandle>(null)
  const [isOpened, setIsOpened] = useState(visible)
  const [openedHeight] = useState(() => new Animated.Value(0))
  const [width, setWidth] = useState(0)
  /** Undefined until the user changes the month. */
  const [chosenMonth, setChosenMonth] = useState<number>()
  const [currentMonth] = useState(() => startOfMonth(Date.now()))
  const month = chosenMonth ?? currentMonth
  const pages = useEventsOfMonth(communityId, month, visible)
  const markedDays = useMemo(
    () =>
      new Set(pages?.flatMap(({events}) => events.map(({timestamp = 0}) => dayText(timestamp)))),
    [pages],
  )
  if (visible && !isOpened) setIsOpened(true)

  const isFocused = useIsFocused()
  const closeOnBlur = useEffectEvent(() => {
    if (visible) onDismiss()
  })
  useEffect(() => {
    if (!isFocused) closeOnBlur()
  }, [isFocused])

  useEffect(() => {
    Motion.timing(openedHeight, {
      duration: StyleConstants.TIMING,
      toValue: visible ? height : 0,
      useNativeDriver: false,
    }).start()
  }, [openedHeight, visible])

  const showMonth = useEffectEvent((shown: number) => {
    const {month: number, year} = toClockTime(shown)
    logger.logEvent(AnalyticsEvent.EventCalendar_MonthChanged, {month: `${year}-${number}`})
    onChangeDate(shown)
  })
  useEffect(() => {
    if (visible && chosenMonth !== undefined) showMonth(chosenMonth)
  }, [chosenMonth, visible])

  const changeMonth = (months: number) => {
    logger.logEvent(
      months < 0 ? AnalyticsEvent.EventCalendar_Prev : AnalyticsEvent.EventCalendar_Next,
    )
    pagesHandle.current?.scrollToMonth(addMonths(month, months))
  }
  const pickDay = (day: string) => {
    const time = startOfDayText(day)
    const {day: number, month: monthNumber, year} = toClockTime(time)
    logger.logEvent(AnalyticsEvent.EventCalendar_DayPressed, {
      day: `${year}-${monthNumber}-${number}`,
    })
    onChangeDate(time)
    onDismiss()
  }

  return (
    <Animated.View
      aria-hidden={!visible}
      style={[styles.panel, !visible && styles.closed, {height: openedHeight}]}
    >
      {isOpened && (
        // Scrolls in low windows, such as on turned phones.
        <ScrollView showsVerticalScrollIndicator={false}>
          <View
            onLayout={({nativeEvent}) => setWidth(known => nativeEvent.layout.width || known)}
            style={styles.calendar}
          >
            <View style={styles.title}>
              <ZorviIconButton
                accessibilityLabel={t('events:previousMonth')}
                backgroundColor="transparent"
                hitSlop={8}
                Icon={ChevronLeft}
                onPress={() => changeMonth(-1)}
              />
              <ZorviTypography role="heading" variant="body1-semibold">
                {formatMonthAndYear(month)}
              </ZorviTypography>
              <ZorviIconButton
                accessibilityLabel={t('events:nextMonth')}
                backgroundColor="transparent"
                hitSlop={8}
                Icon={ChevronRight}
                onPress={() => changeMonth(1)}
              />
            </View>
            <Weekdays />
            {width > 0 && (
              <MonthPages
                firstMonth={month}
                // The scroll offsets depend on the width, so a new width remounts the list at the current
                // month.
                key={width}
                markedDays={markedDays}
                onDayPress={pickDay}
                onMonthChange={setChosenMonth}
                ref={pagesHandle}
                width={width}
              />
            )}
          </View>
        </ScrollView>
      )}
    </Animated.View>
  )
}

/** Any Sunday, in UTC. */
const sunday = Date.UTC(2026, 0, 4)

const formatWeekday = createDateFormat({weekday: 'short'})

function Weekdays() {
  return (
    <View style={styles.weekdays}>
      {Array.from({length: 7}, (_, index) => (
        <ZorviTypography
          align="center"
          allowFontScaling={false}
          color={NewPalette.grey[500]}
          key={index}
          style={styles.weekday}
          variant="caption-regular"
        >
          {formatWeekday(sunday + index * DAY, 'UTC')}
        </ZorviTypography>
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  calendar: {height, width: '100%'},
  closed: {overflow: 'hidden', ...hiddenStyle},
  panel: {flexShrink: 1, overflow: 'hidden'},
  title: {...ViewStyles.Row, height: 44, justifyContent: 'space-between'},
  weekday: {width: weekdayWidth},
  weekdays: {...ViewStyles.Row, height: 28},
})
