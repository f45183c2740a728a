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

it('doesn’t register a user who has left while they were signing the waiver', async () => {
  const update = jest.spyOn(EventsFirebase, 'UpdateRsvp').mockResolvedValue(undefined as never)
  let register = async () => {}
  const facts = {
    attendance: {},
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
            storeChoice={jest.fn()}
          >
            {({state, updateRsvp}) => {
              register = () => updateRsvp({...state, pendingNewRsvpState: RsvpStatus.NOT_GOING})
              return null
            }}
          </RegistrationFlowContextProvider>
        </SnackbarProvider>
      </Provider>
    </QueryClientProvider>,
  )
  await act(() => register())
  expect(update).toHaveBeenCalledTimes(1)
  await unmount()
  await act(() => register())
  expect(update).toHaveBeenCalledTimes(1)
})
