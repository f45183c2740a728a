import {type Ref, useImperativeHandle, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useToday} from '@/model/time/useClock'
import {formatFullDay} from '@/model/time/dateFormats'
import {addMonths, dayText, daysOfMonth, startOfMonth} from '@/model/time/dates'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {InertView} from '@/ui/focus/InertView'
import {FlatList} from '@/ui/lists/FlatList'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {weekdayWidth} from '@/ui/look/weekdayWidth'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export type MonthPagesHandle = {scrollToMonth: (month: number) => void}

type MonthPagesProps = {
  /** The start of the month shown first. */
  firstMonth: number
  /** Formatted as "2026-12-15". */
  markedDays: ReadonlySet<string>
  onDayPress: (day: string) => void
  /** Called with the start of the month that has become visible. */
  onMonthChange: (month: number) => void
  ref: Ref<MonthPagesHandle>
  width: number
}

const monthsBack = 240
const monthsAhead = 60
const keyOfMonth = (month: number) => String(month)

/** A horizontally paged calendar with one month per page. */
export function MonthPages(props: MonthPagesProps) {
  const {firstMonth, markedDays, onDayPress, onMonthChange, ref, width} = props
  const list = useRef<FlatList<number>>(null)
  const [months] = useState(() => {
    const current = startOfMonth(Date.now())
    return Array.from({length: monthsBack + monthsAhead}, (_, index) =>
      addMonths(current, index - monthsBack),
    )
  })
  const today = dayText(useToday())
  const [firstIndex] = useState(() => {
    const index = months.indexOf(firstMonth)
    return index < 0 ? monthsBack : index
  })
  const [shownIndex, setShownIndex] = useState(firstIndex)
  useImperativeHandle(ref, () => ({
    scrollToMonth: month => {
      const index = months.indexOf(startOfMonth(month))
      if (index >= 0) list.current?.scrollToIndex({animated: !Motion.isReduced(), index})
    },
  }))
  return (
    <FlatList
      data={months}
      getItemLayout={(_, index) => ({index, length: width, offset: width * index})}
      horizontal
      initialNumToRender={1}
      initialScrollIndex={firstIndex}
      keyExtractor={keyOfMonth}
      onScroll={({nativeEvent}) => {
        // Browsers may send a late scroll event for a removed list, with width 0 and offset 0.
        if (nativeEvent.layoutMeasurement.width === 0) return
        const index = Math.round(nativeEvent.contentOffset.x / width)
        const month = months[index]
        if (index === shownIndex || month === undefined) return
        setShownIndex(index)
        onMonthChange(month)
      }}
      pagingEnabled
      ref={list}
      renderItem={({index, item}) => (
        <Month
          isOffScreen={index !== shownIndex}
          markedDays={markedDays}
          month={item}
          onDayPress={onDayPress}
          today={today}
          width={width}
        />
      )}
      scrollEventThrottle={16}
      showsHorizontalScrollIndicator={false}
      windowSize={3}
    />
  )
}

type MonthProps = Pick<MonthPagesProps, 'markedDays' | 'onDayPress' | 'width'> & {
  /** Another month is visible, so this one is hidden from screen readers and the keyboard. */
  isOffScreen: boolean
  month: number
  today: string
}

function Month({isOffScreen, markedDays, month, onDayPress, today, width}: MonthProps) {
  const {days, firstWeekday} = daysOfMonth(month)
  return (
    <InertView isInert={isOffScreen} style={[styles.month, {width}]}>
      {Array.from({length: firstWeekday}, (_, index) => (
        <View key={index} style={styles.cell} />
      ))}
      {days.map((day, index) => {
        const isToday = day === today
        const isMarked = markedDays.has(day)
        const isFilled = isToday || isMarked
        return (
          <View key={day} style={styles.cell}>
            <FadingPressable
              accessibilityLabel={formatFullDay(day)}
              onPress={() => onDayPress(day)}
              role="button"
              style={[styles.day, isMarked && styles.marked, isToday && styles.today]}
              testID={`calendar-day-${day}`}
            >
              <ZorviTypography
                align="center"
                allowFontScaling={false}
                color={isFilled ? NewPalette.bg : NewPalette.fg}
                variant="caption-medium"
              >
                {index + 1}
              </ZorviTypography>
            </FadingPressable>
          </View>
        )
      })}
    </InertView>
  )
}

const styles = StyleSheet.create({
  cell: {alignItems: 'center', height: 36, width: weekdayWidth},
  day: {alignItems: 'center', justifyContent: 'center', borderRadius: 4, height: 32, width: 32},
  marked: {backgroundColor: NewPalette.secondary.base},
  month: {alignContent: 'flex-start', flexDirection: 'row', flexWrap: 'wrap'},
  today: {backgroundColor: NewPalette.fg},
})
