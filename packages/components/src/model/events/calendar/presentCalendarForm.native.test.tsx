import {presentCalendarForm} from './presentCalendarForm.native'

jest.mock('expo-calendar', () => ({
  getDefaultCalendarSync: () => ({addEventWithForm: async () => ({action: 'saved', id: 'run'})}),
  requestCalendarPermissions: async () => ({granted: true}),
}))

it('on iOS, reports the result only after the form has closed', async () => {
  jest.useFakeTimers()
  const report = jest.fn()
  void presentCalendarForm({
    endDate: '2024-03-27T22:00:00.000Z',
    location: '',
    notes: '',
    startDate: '2024-03-27T21:00:00.000Z',
    title: 'Run',
  }).then(report)
  await jest.advanceTimersByTimeAsync(500)
  expect(report).not.toHaveBeenCalled()
  await jest.advanceTimersByTimeAsync(1000)
  expect(report).toHaveBeenCalledWith(expect.objectContaining({action: 'SAVED'}))
})
