import {act, render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {PaperProvider} from 'react-native-paper'
import {AddToCalendar, AddToCalendarContext} from '@/model/events/calendar/AddToCalendar'
import {presentCalendarForm} from '@/model/events/calendar/presentCalendarForm'
import {ActiveEventContext, noActiveEvent} from '@/model/events/openEvent/ActiveEventContext'
import {startTranslations} from '@/translations/startTranslations'
import {SaveEventToCalendarDialog, useSaveEventToCalendar} from './SaveEventToCalendarDialog'

jest.mock('@/model/events/calendar/presentCalendarForm')
const present = jest.mocked(presentCalendarForm)

const finish = jest.fn()
function Page() {
  const saving = useSaveEventToCalendar(finish)
  return (
    <>
      <Text onPress={saving.save}>Save</Text>
      <SaveEventToCalendarDialog saving={saving} />
    </>
  )
}

it.each([
  ['finishes once the event is saved', 'SAVED', true, /^Save$/],
  ['stays on the page when the user cancels', 'CANCELED', false, /^Save$/],
  ['explains a missing permission', 'permissionNotGranted', false, /needs access/],
  ['shows other errors', 'noCalendar', false, /unable to save/],
] as const)('opens the form during the press, and %s', async (_, outcome, isDone, text) => {
  startTranslations()
  jest.clearAllMocks()
  if (outcome === 'SAVED' || outcome === 'CANCELED') present.mockResolvedValue({action: outcome})
  else present.mockRejectedValue(new Error(outcome))
  const event = {eventId: 'run', name: 'Run', timestamp: 1}
  await render(
    <PaperProvider>
      <AddToCalendarContext value={AddToCalendar}>
        <ActiveEventContext value={[{...noActiveEvent, event}, () => undefined]}>
          <Page />
        </ActiveEventContext>
      </AddToCalendarContext>
    </PaperProvider>,
  )
  await act(async () => {
    screen.getByText('Save').props.onPress()
    // Browsers block windows that open after the press event.
    expect(present).toHaveBeenCalledTimes(1)
  })
  expect(finish).toHaveBeenCalledTimes(isDone ? 1 : 0)
  expect(await screen.findByText(text)).toBeOnTheScreen()
})
