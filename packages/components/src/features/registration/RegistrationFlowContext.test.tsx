import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {configureStore} from '@reduxjs/toolkit'
import {act, render} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {RsvpStatus} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {RegistrationFlowContextProvider} from './RegistrationFlowContext'

jest.mock('@/ui/forms/LeaveGuard', () => ({LeaveGuard: () => null}))

const openFlow = async (message = '') => {
  const storeChoice = jest.fn()
  const user = {register: async () => {}, reply: (_text: string) => {}, send: async () => {}}
  const facts = {
    attendance: {me: {message}},
    event: {eventId: 'run'},
    eventDiscountPercent: 0,
    eventPayment: undefined,
    registrationTypes: [{goingStatus: RsvpStatus.GOING, id: 'going'}],
    requiresPrivateInfo: false,
    requiresWaiver: true,
    showDownloadApp: false,
    showProfileStep: false,
    userId: 'me',
  }
  const {unmount} = await render(
    <QueryClientProvider client={new QueryClient()}>
      <Provider store={configureStore({reducer: rootReducer})}>
        <SnackbarProvider>
          <RegistrationFlowContextProvider
            closeWithError={jest.fn()}
            facts={facts}
            ignoresAnswer={false}
            invite={null}
            isPaying={false}
            isSaving={false}
            lastChoice={null}
            setIsPaying={jest.fn()}
            setIsSaving={jest.fn()}
            storeChoice={storeChoice}
          >
            {({change, state, updateRsvp}) => {
              user.register = () =>
                updateRsvp({...state, pendingNewRsvpState: RsvpStatus.NOT_GOING})
              user.reply = pendingMessage => change({pendingMessage})
              user.send = () => updateRsvp(state, state.pendingMessage)
              return null
            }}
          </RegistrationFlowContextProvider>
        </SnackbarProvider>
      </Provider>
    </QueryClientProvider>,
  )
  return {facts, storeChoice, unmount, user}
}

it('doesn’t register a user who has left while they were signing the waiver', async () => {
  const update = jest.spyOn(EventsFirebase, 'UpdateRsvp').mockResolvedValue(undefined as never)
  const {unmount, user} = await openFlow()
  await act(() => user.register())
  expect(update).toHaveBeenCalledTimes(1)
  await unmount()
  await act(() => user.register())
  expect(update).toHaveBeenCalledTimes(1)
})

it.each([
  ['the reply that was stored when it opened', false, 'sent'],
  ['the reply that it sent, before that is stored', true, 'typed'],
])('a closed flow remembers the typed reply beside %s', async (_, isSent, storedReply) => {
  jest.spyOn(EventsFirebase, 'UpdateRsvp').mockResolvedValue(undefined as never)
  const {facts, storeChoice, unmount, user} = await openFlow('sent')
  // Another device changes the stored reply.
  facts.attendance.me.message = 'new'
  await act(() => user.reply('typed'))
  if (isSent) await act(() => user.send())
  await unmount()
  const replies = {pendingMessage: 'typed', storedReply}
  expect(storeChoice).toHaveBeenCalledWith(expect.objectContaining(replies))
})
