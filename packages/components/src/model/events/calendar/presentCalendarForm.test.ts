import {presentCalendarForm} from './presentCalendarForm'

it('fills the form of a web calendar', async () => {
  const open = jest.fn()
  globalThis.open = open
  const result = await presentCalendarForm({
    endDate: '2024-03-27T22:00:00.000Z',
    location: 'Café & Bar',
    notes: 'See https://example.com/event/run?a=1',
    startDate: '2024-03-27T21:46:52.559Z',
    title: '走る + 食べる',
  })
  expect(result).toEqual({action: 'DONE'})
  const {searchParams} = new URL(open.mock.calls[0][0])
  expect(Object.fromEntries(searchParams)).toEqual({
    action: 'TEMPLATE',
    dates: '20240327T214652Z/20240327T220000Z',
    details: 'See https://example.com/event/run?a=1',
    location: 'Café & Bar',
    text: '走る + 食べる',
  })
})
