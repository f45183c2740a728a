import {fireEvent, render, screen} from '@testing-library/react-native'
import {addMonths, startOfMonth} from '@/model/time/dates'
import {MonthPages} from './MonthPages'

// FlatList renders further months after a delay.
beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

it('reports the visible month, and ignores late scroll events of a removed list', async () => {
  const onMonthChange = jest.fn()
  const month = startOfMonth(Date.now())
  await render(
    <MonthPages
      firstMonth={month}
      markedDays={new Set()}
      onDayPress={jest.fn()}
      onMonthChange={onMonthChange}
      ref={null}
      width={300}
    />,
  )
  const scroll = (x: number, width: number) =>
    fireEvent.scroll(screen.root!, {
      nativeEvent: {
        contentOffset: {x, y: 0},
        contentSize: {height: 200, width: 90_000},
        layoutMeasurement: {height: width && 200, width},
      },
    })
  await scroll(0, 0)
  expect(onMonthChange).not.toHaveBeenCalled()
  await scroll(241 * 300, 300)
  expect(onMonthChange.mock.calls).toEqual([[addMonths(month, 1)]])
})
