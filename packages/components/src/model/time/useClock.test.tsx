import {act, render, screen} from '@testing-library/react-native'
import {AppState, type AppStateStatus, Text} from 'react-native'
import {HumanReadableDateAndTime} from '@/model/events/rules/eventTexts'
import {dayText, startOfDay} from './dates'
import {HOUR, MINUTE, SECOND} from './durations'
import {findLastPassed, useClock, useDeviceTimezone, useToday} from './useClock'

const midnight = startOfDay(Date.parse('2026-06-10T12:00:00Z'))
let changeApp: ((state: AppStateStatus) => void) | undefined

beforeEach(() => {
  jest.useFakeTimers({now: midnight - 90 * SECOND})
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    changeApp = listener
    return {remove: () => (changeApp = undefined)} as ReturnType<typeof AppState.addEventListener>
  })
})
afterEach(() => {
  jest.useRealTimers()
  jest.restoreAllMocks()
})

const renders: string[] = []
function Day() {
  const text = useToday() === midnight ? 'new day' : 'old day'
  renders.push(text)
  return <Text>{text}</Text>
}
const Age = () => <Text>{useClock(now => Math.floor((now - midnight) / MINUTE))}</Text>

it('re-renders only when the value changes', async () => {
  renders.length = 0
  const {unmount} = await render(
    <>
      <Day />
      <Age />
    </>,
  )
  await act(() => jest.advanceTimersByTime(89 * SECOND))
  expect(renders).toEqual(['old day'])
  await act(() => jest.advanceTimersByTime(1 * SECOND + 1))
  expect(screen.getByText('0')).toBeOnTheScreen()
  await act(() => jest.advanceTimersByTime(5 * MINUTE))
  expect(screen.getByText('5')).toBeOnTheScreen()
  expect(renders).toEqual(['old day', 'new day'])
  await unmount()
  expect(changeApp).toBeUndefined()
})

it('pauses in the background, and updates when the app returns', async () => {
  await render(<Age />)
  await act(() => changeApp?.('background'))
  await act(() => jest.advanceTimersByTime(3 * HOUR))
  expect(screen.getByText('-2')).toBeOnTheScreen()
  await act(() => changeApp?.('active'))
  expect(screen.getByText('178')).toBeOnTheScreen()
  await act(() => jest.advanceTimersByTime(MINUTE + 1))
  expect(screen.getByText('179')).toBeOnTheScreen()
})

it('uses the new time zone when the app returns, even if Date doesn’t follow it', async () => {
  // Fake timers replace `Date` with one that has its own time zone.
  jest.useRealTimers()
  const noon = Date.parse('2026-06-10T12:00:00Z')
  const Start = () => <Text>{HumanReadableDateAndTime(noon, useDeviceTimezone())}</Text>
  const dayOf = () => dayText(Date.parse('2026-06-10T22:00:00Z'))
  await render(<Start />)
  const zone = jest.spyOn(Intl.DateTimeFormat.prototype, 'resolvedOptions')
  const options = new Intl.DateTimeFormat().resolvedOptions()
  for (const [timeZone, time, day] of [
    ['Asia/Tokyo', 'Wed, Jun 10, 9:00 PM', '2026-06-11'],
    ['America/New_York', 'Wed, Jun 10, 8:00 AM', '2026-06-10'],
    ['Etc/Unknown', 'Wed, Jun 10, 12:00 PM', '2026-06-10'],
  ] as const) {
    zone.mockReturnValue({...options, timeZone})
    await act(() => changeApp?.('active'))
    expect(screen.getByText(time)).toBeOnTheScreen()
    expect(dayOf()).toBe(day)
  }
})

it.each([
  [4, 0],
  [5, 5],
  [8, 5],
  [30, 20],
])('finds at %i the last passed time: %i', (now, expected) =>
  expect(findLastPassed([20, 5], now)).toBe(expected),
)
