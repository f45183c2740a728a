import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {useState} from 'react'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {createQueryClient} from '@/model/data/calls/queryClient'
import type {EventAttendanceRecord, EventRecord} from '@/model/events/eventRecords'
import {ActiveEventContext, noActiveEvent} from '@/model/events/openEvent/ActiveEventContext'
import {EventRegistrationTypesQueryKey} from '@/model/events/queries/useEventRegistrationTypesQuery'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {EventAction} from './EventAction'

jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))

const Stack = createNativeStackNavigator()
const noInsets = {bottom: 0, left: 0, right: 0, top: 0}
const metrics = {frame: {height: 844, width: 390, x: 0, y: 0}, insets: noInsets}
const todaysEvent = {eventId: 'run', timestamp: Date.now()}
const client = createQueryClient()
const store = configureStore({reducer: rootReducer})
store.dispatch(SignedInAction('ann'))

/** The event's page, by default during check-in. */
function Page({event = todaysEvent, rsvp}: {event?: EventRecord; rsvp?: EventAttendanceRecord}) {
  const [state, setState] = useState(noActiveEvent)
  const eventAttendance = rsvp ? {ann: rsvp} : null
  return (
    <SafeAreaProvider initialMetrics={metrics}>
      <SnackbarProvider>
        <Provider store={store}>
          <QueryClientProvider client={client}>
            <ActiveEventContext
              value={[
                {...state, event, eventAttendance, eventId: 'run'},
                change => setState({...state, ...change}),
              ]}
            >
              <NavigationContainer>
                <Stack.Navigator>
                  <Stack.Screen name="EventScreen">
                    {() => (
                      <PaperProvider>
                        <EventAction onChatPress={() => undefined} />
                      </PaperProvider>
                    )}
                  </Stack.Screen>
                </Stack.Navigator>
              </NavigationContainer>
            </ActiveEventContext>
          </QueryClientProvider>
        </Provider>
      </SnackbarProvider>
    </SafeAreaProvider>
  )
}

it('keeps the note that an attendee is writing when a host checks them in', async () => {
  const {rerender} = await render(<Page rsvp={{going: 'yes'}} />)
  await fireEvent.press(screen.getByTestId('Event_AddNote'))
  await fireEvent.changeText(screen.getByTestId('Event_RsvpMessageInput'), 'No nuts, please')
  await rerender(<Page rsvp={{checkedIn: true, going: 'yes'}} />)
  expect(screen.getByTestId('Event_RsvpMessageInput')).toHaveProp('value', 'No nuts, please')
})

it('opens the registration by a press on its status, beside the note', async () => {
  await render(<Page event={{eventId: 'run', timestamp: Date.now() * 2}} rsvp={{going: 'yes'}} />)
  await fireEvent.press(screen.getByText('You are registered'))
  expect(screen.getByTestId('EventAction_EditRegistration')).toBeOnTheScreen()
})

it.each([
  ['offers check-in to a visitor', 1, 1],
  ['doesn’t if the event is full', 0, 0],
])('%s', async (_, placesLeft, count) => {
  const types = {queue: {placesLeft, waiting: 0}, registrationTypes: [{id: 'going'}]}
  client.setQueryData(EventRegistrationTypesQueryKey('run'), types)
  await render(<Page rsvp={{}} />)
  expect(screen.queryAllByTestId('EventAction_CheckinBanner')).toHaveLength(count)
})

it('warns visitors who would pay for a past event by checking in', async () => {
  const types = {registrationTypes: [{id: 'going'}]}
  client.setQueryData(EventRegistrationTypesQueryKey('run'), types)
  await render(<Page event={{eventId: 'run', priceInCents: 1000, timestamp: 1}} rsvp={{}} />)
  await fireEvent.press(screen.getByTestId('EventAction_CheckinBanner'))
  expect(screen.getByTestId('EventAction_PastEventWarningCancel')).toBeOnTheScreen()
})
