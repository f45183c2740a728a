import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {configureStore} from '@reduxjs/toolkit'
import {fireEvent, render, screen} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Portal} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {rootReducer} from '@/model/root/rootReducer'
import {TestId} from '@/ui/testIds/TestId'
import {MembershipActions} from './MembershipActions'
import {findPossibleActions} from './membershipSummary'

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}
const Stack = createNativeStackNavigator()
const store = configureStore({reducer: rootReducer})
const Phone = ({children}: {children?: ReactNode}) => (
  <Provider store={store}>
    <SafeAreaProvider initialMetrics={metrics}>
      <Portal.Host>
        <NavigationContainer>
          <Stack.Navigator>
            <Stack.Screen name="MyMembership">{() => children}</Stack.Screen>
          </Stack.Navigator>
        </NavigationContainer>
      </Portal.Host>
    </SafeAreaProvider>
  </Provider>
)

it('asks for confirmation again if the plan changes while the dialog is open', async () => {
  const plan = {active: true, id: 'held', price: {amountInCents: 900}}
  const chosen = {...plan, id: 'chosen', name: 'Patron', price: {amountInCents: 3050}}
  const subscription = {cancelAtPeriodEnd: true, status: 'active'}
  const done = async () => true
  const actions = {
    communityProfile: null,
    periodEnd: '',
    membershipTier: plan,
    nextMembershipTier: null,
    onCancelChanges: done,
    onCancelMembership: done,
    onChangeMembership: () => undefined,
    onRestoreMembership: async () => 'paywall:priceChanged' as const,
    possibleActions: findPossibleActions({nextPlan: null, plan, subscription}),
  }
  await render(<MembershipActions {...actions} />, {wrapper: Phone})
  await fireEvent.press(screen.getByTestId(TestId.MyMembership_Restore))
  await fireEvent.press(screen.getByTestId(TestId.MyMembership_RestoreConfirm))
  await screen.rerender(<MembershipActions {...actions} restoredPlan={chosen} />)
  expect(screen.getByText(/nothing was charged[^]*Patron[^]*30\.50/)).toBeTruthy()
  expect(screen.getByTestId(TestId.MyMembership_RestoreConfirm)).toBeTruthy()
})
