import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {StripePaidMembershipSettingsLoaded} from '@/model/payments/stripeActions'
import {rootReducer} from '@/model/root/rootReducer'
import {SnackbarProvider} from '@/ui/overlays/snackbar/SnackbarProvider'
import {MembershipPlanChooserContextualMenu} from './MembershipPlanChooserContextualMenu'

beforeEach(() => jest.useFakeTimers())
afterEach(() => jest.useRealTimers())

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

it('stops asking about a plan that another leader deletes', async () => {
  const store = configureStore({reducer: rootReducer})
  const loadPlan = (active: boolean) => {
    const settings = {membershipPlans: {gold: {active, id: 'gold', name: 'Gold'}}}
    store.dispatch(StripePaidMembershipSettingsLoaded({communityId: 'run', settings}))
  }
  loadPlan(true)
  await render(
    <Provider store={store}>
      <SafeAreaProvider initialMetrics={metrics}>
        <SnackbarProvider>
          <MembershipPlanChooserContextualMenu
            communityId="run"
            onDismiss={jest.fn()}
            onSave={jest.fn()}
            selectedPlanId=""
            visible
          />
        </SnackbarProvider>
      </SafeAreaProvider>
    </Provider>,
  )
  await fireEvent.press(screen.getByRole('button', {name: 'Gold'}))
  expect(screen.getByText('Move to "Gold" plan?')).toBeOnTheScreen()
  await act(async () => loadPlan(false))
  expect(screen.queryByText('Move to "Gold" plan?')).toBeNull()
})
