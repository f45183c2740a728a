import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {ActiveEventContext, noActiveEvent} from '@/model/events/openEvent/ActiveEventContext'
import {sharedRootReducerConfig} from '@/model/root/rootReducer'
import {DAY} from '@/model/time/durations'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {EventThreeDotMenu} from './EventThreeDotMenu'

jest.mock('@react-navigation/native', () => ({useNavigation: () => ({})}))
jest.mock('@/model/events/openEvent/useEventViewer', () => ({useEventViewer: () => ({})}))
jest.mock('@/model/navigation/useZorviNavigation', () => ({useZorviNavigation: () => ({})}))
jest.mock('@/ui/overlays/menus/ThreeDotMenu', () => ({ThreeDotMenu: () => null}))
jest.mock('@/ui/overlays/dialogs/DeleteDialog', () => ({DeleteDialog: 'DeleteDialog'}))

it.each([
  ['that is over, that nobody gets a refund', -1, true],
  ['that is still to come of nothing, because payments are refunded', 1, false],
])('warns hosts who delete a paid event %s', async (_, days, isWarned) => {
  const event = {eventId: 'e1', priceInCents: 2500, timestamp: Date.now() + days * DAY}
  await render(
    <Provider store={configureStore({reducer: combineReducers(sharedRootReducerConfig())})}>
      <QueryClientProvider client={new QueryClient()}>
        <SnackbarProvider>
          <ActiveEventContext value={[{...noActiveEvent, event}, () => undefined]}>
            <EventThreeDotMenu />
          </ActiveEventContext>
        </SnackbarProvider>
      </QueryClientProvider>
    </Provider>,
  )
  expect(JSON.stringify(screen.toJSON()).includes('not refunded')).toBe(isWarned)
})
