import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {fireEvent, render, screen} from '@testing-library/react-native'
import {type ComponentProps, useState} from 'react'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveEventContext, noActiveEvent} from '@/model/events/openEvent/ActiveEventContext'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import {rootReducer} from '@/model/root/rootReducer'
import {HOUR} from '@/model/time/durations'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {PureEventAction} from './EventAction'

const noInsets = {bottom: 0, left: 0, right: 0, top: 0}
const metrics = {frame: {height: 844, width: 390, x: 0, y: 0}, insets: noInsets}
const store = configureStore({reducer: rootReducer})
const client = createQueryClient()
const event = {eventId: 'run', timestamp: Date.now() + HOUR}

const viewer: ComponentProps<typeof PureEventAction> = {
  event,
  isHost: false,
  joinRequirements: {
    communityId: '',
    isAdmin: false,
    isInGroup: true,
    isMemberOrCollabMember: true,
    membership: GroupMembership.MEMBER,
    profile: {},
    requiresManualApprovalToJoin: false,
    requiresPaidMembership: false,
  },
  onChatPress: () => undefined,
  priority: {
    canRsvpNow: true,
    durationTillCanRsvp: '',
    isKnown: true,
    onPriorityAccessRequest: () => undefined,
    priorityAccessButtonLabel: '',
    priorityAccessEnabled: false,
  },
  userId: 'ann',
  waitlist: {hasWaitlist: false, isWaitlisted: false, waitlistPosition: 0},
}

function Bar({checkedIn = false}) {
  const [state, setState] = useState({...noActiveEvent, event, eventId: 'run'})
  const change = (fields: object) => setState(current => ({...current, ...fields}))
  return (
    <SafeAreaProvider initialMetrics={metrics}>
      <SnackbarProvider>
        <Provider store={store}>
          <QueryClientProvider client={client}>
            <ActiveEventContext value={[state, change]}>
              <PureEventAction {...viewer} rsvp={{checkedIn, going: 'yes'}} />
            </ActiveEventContext>
          </QueryClientProvider>
        </Provider>
      </SnackbarProvider>
    </SafeAreaProvider>
  )
}

it('keeps the note that an attendee is writing when a host checks them in', async () => {
  const {rerender} = await render(<Bar />)
  await fireEvent.press(screen.getByTestId('Event_AddNote'))
  await fireEvent.changeText(screen.getByTestId('Event_RsvpMessageInput'), 'No nuts, please')
  await rerender(<Bar checkedIn />)
  expect(screen.getByTestId('Event_RsvpMessageInput')).toHaveProp('value', 'No nuts, please')
})
