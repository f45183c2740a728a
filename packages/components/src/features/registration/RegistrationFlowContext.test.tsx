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
  const user = {register: async () => {}, reply: (_text: string) => {}}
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
              return null
            }}
          </RegistrationFlowContextProvider>
        </SnackbarProvider>
      </Provider>
    </QueryClientProvider>,
  )
  return {storeChoice, unmount, user}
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
  ['typed', 'typed'],
  ['sent', ''],
])('of a reply that was %s, a closed flow keeps "%s"', async (reply, kept) => {
  const {storeChoice, unmount, user} = await openFlow('sent')
  await act(() => user.reply(reply))
  await unmount()
  expect(storeChoice).toHaveBeenCalledWith(expect.objectContaining({pendingMessage: kept}))
})
