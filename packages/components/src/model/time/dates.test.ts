import {
  addDays,
  addMonths,
  dayText,
  daysBetween,
  fromClockTime,
  isSameZone,
  startOfDay,
  startOfDayText,
  toClockTime,
  zoneOrDevice,
} from './dates'
import {deviceTimezone} from './deviceTimezone'

const newYork = 'America/New_York'
/** The clocks go back on 1 November 2026. */
const lateOctober = Date.parse('2026-10-29T12:00:00Z')

it('keeps the time of day across a daylight saving change', () => {
  const later = addDays(lateOctober, 7, newYork)
  expect(toClockTime(lateOctober, newYork)).toMatchObject({day: 29, hour: 8})
  expect(toClockTime(later, newYork)).toMatchObject({day: 5, hour: 8, month: 11})
  expect(later - lateOctober).toBe((7 * 24 + 1) * 60 * 60 * 1000)
  expect(daysBetween(lateOctober, later, newYork)).toBe(7)
})

it('counts days in the given time zone', () => {
  const evening = Date.parse('2026-12-15T03:00:00Z')
  expect(dayText(evening, newYork)).toBe('2026-12-14')
  expect(dayText(evening, 'Asia/Tokyo')).toBe('2026-12-15')
  expect(startOfDay(evening, 'Asia/Tokyo')).toBe(Date.parse('2026-12-14T15:00:00Z'))
  expect(startOfDayText('2026-12-15', newYork)).toBe(Date.parse('2026-12-15T05:00:00Z'))
})

it.each(['Etc/', '', undefined, null, 'Mars/Olympus'])(
  'uses the device’s time zone instead of %p',
  zone => {
    expect(zoneOrDevice(zone)).toBe(deviceTimezone())
    expect(startOfDay(lateOctober, zone)).toBe(startOfDay(lateOctober))
  },
)

it.each([
  ['two names of one zone', 'Asia/Kolkata', 'Asia/Calcutta', true],
  ['two zones that now agree', 'Europe/Berlin', 'Europe/Paris', false],
])('compares %s', (_, one, other, isSame) => expect(isSameZone(one, other)).toBe(isSame))

it('uses the last day of a shorter month, and the hour after one that daylight saving skips', () => {
  const lastOfJanuary = fromClockTime({day: 31, hour: 9, minute: 30, month: 1, year: 2026}, newYork)
  expect(dayText(addMonths(lastOfJanuary, 1, newYork), newYork)).toBe('2026-02-28')
  const skipped = fromClockTime({day: 8, hour: 2, minute: 30, month: 3, year: 2026}, newYork)
  expect(toClockTime(skipped, newYork)).toMatchObject({hour: 3, minute: 30})
})
