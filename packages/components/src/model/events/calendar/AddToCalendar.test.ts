import {LoggingService} from '@/model/analytics/LoggingService'
import {startTranslations} from '@/translations/startTranslations'
import {AddToCalendar} from './AddToCalendar'
import type {CalendarFormResult} from './calendarForm'
import {presentCalendarForm} from './presentCalendarForm'

jest.mock('./presentCalendarForm')
const present = jest.mocked(presentCalendarForm)

beforeAll(() => startTranslations())

const saved = {calendarItemIdentifier: 'entry', eventIdentifier: 'event'}

it.each<[string, CalendarFormResult, unknown[]]>([
  ['saved', {action: 'SAVED', ...saved}, [['Events_CopyToCalendarSuccess', saved]]],
  ['canceled', {action: 'CANCELED'}, [['Events_CopyToCalendarCanceled']]],
  ['closed with an unknown result', {action: 'DONE'}, []],
])('fills the form with the event, and logs when it was %s', async (_, result, logged) => {
  present.mockResolvedValue(result)
  const logger = new LoggingService()
  const log = jest.spyOn(logger, 'logEvent').mockReturnValue(undefined)
  const event = {
    eventId: 'run',
    locationData: {label: 'Harbour Square'},
    name: 'Run',
    timestamp: Date.parse('2026-06-10T18:00:00Z'),
  }
  expect(await AddToCalendar.presentDialog(event, logger)).toBe(result)
  expect(present).toHaveBeenLastCalledWith({
    endDate: '2026-06-10T21:00:00.000Z',
    location: 'Harbour Square',
    notes: expect.stringMatching(/Zorvi: https:\/\/[^ ]+\/event\/run$/),
    startDate: '2026-06-10T18:00:00.000Z',
    title: 'Run',
  })
  expect(log.mock.calls).toEqual(logged)
})
