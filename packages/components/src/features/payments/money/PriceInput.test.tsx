import {configureStore, type UnknownAction} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {useState} from 'react'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {clearQueryCache, createQueryClient} from '@/model/data/calls/queryClient'
import {CommunityProfileLoaded} from '@/model/groups/groupsActions'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {readPrice} from '@/model/payments/money/priceText'
import {partialNavigation, ZorviNavigationProvider} from '@/model/navigation/useZorviNavigation'
import {rootReducer} from '@/model/root/rootReducer'
import type {RootState} from '@/model/store/RootState'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {PriceInput} from './PriceInput'

const mockCall = jest.fn(async (_name: string, _payload: object): Promise<unknown> => ({}))
jest.mock('@/model/data/calls/FirebaseFunctions', () => ({
  ...jest.requireActual<object>('@/model/data/calls/FirebaseFunctions'),
  FirebaseFunctions: () => ({
    httpsCallable: (name: string) => async (payload: object) => ({
      data: await mockCall(name, payload),
    }),
  }),
}))
jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}
const client = createQueryClient()
const goToSupportChat = jest.fn()
beforeEach(() => mockCall.mockReset())
afterEach(() => clearQueryCache(client))

/** Rounds to whole units, like the plan form. */
function WholePrice() {
  const [price, setPrice] = useState(0)
  return (
    <PriceInput
      communityId="run"
      context="membership"
      onChange={text => setPrice(Math.round(readPrice(text)))}
      testID="price"
      value={price}
    />
  )
}

const open = async (presentmentCurrency?: string) => {
  const store = configureStore({
    reducer: (state: RootState | undefined, action: UnknownAction) => rootReducer(state, action),
  })
  store.dispatch(CommunityProfileLoaded({communityId: 'run', profile: {communityId: 'run'}}))
  const payments = {platformFeeFixed: 0, platformFeeVariable: 0.05, presentmentCurrency}
  client.setQueryData(CommunityStateQueryKey('run'), {payments, rolePermissions: {admin: true}})
  const screenOf = (isInView: boolean) => (
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <ZorviNavigationProvider value={partialNavigation({goToSupportChat})}>
          <SafeAreaProvider initialMetrics={metrics}>
            <PaperProvider>
              <ScreenInViewContext value={isInView}>
                <WholePrice />
              </ScreenInViewContext>
            </PaperProvider>
          </SafeAreaProvider>
        </ZorviNavigationProvider>
      </Provider>
    </QueryClientProvider>
  )
  const {rerender} = await render(screenOf(true))
  return (isInView: boolean) => rerender(screenOf(isInView))
}

it('keeps the typed text until it loses focus, then shows the rounded price', async () => {
  await open('usd')
  const field = screen.getByTestId('price')
  await fireEvent(field, 'focus')
  for (const text of ['4', '4.', '4.9', '4.99']) {
    await fireEvent.changeText(field, text)
    expect(screen.getByTestId('price')).toHaveProp('value', text)
  }
  expect(screen.getByText('Rounded to $5.')).toBeOnTheScreen()
  await fireEvent(field, 'blur')
  expect(screen.getByTestId('price')).toHaveProp('value', '5')
  // 500 less 5 % for the platform and 2.9 % + 30 for the card.
  expect(screen.getByText(/Net payout: \$4\.31/)).toBeOnTheScreen()
})

it('ignores a pasted price that is too long, instead of truncating it', async () => {
  await open('usd')
  const field = screen.getByTestId('price')
  await fireEvent.changeText(field, '16')
  await fireEvent.changeText(field, '12.75')
  expect(screen.getByTestId('price')).toHaveProp('value', '12.75')
  await fireEvent.changeText(field, '1234567')
  expect(screen.getByTestId('price')).toHaveProp('value', '12.75')
})

it('asks for the group’s currency first, and keeps the choice when saving fails', async () => {
  await open()
  await fireEvent(screen.getByTestId('price'), 'focus')
  expect(screen.queryByTestId('CurrencySelector_Save')).toBeNull()
  await fireEvent.press(screen.getByTestId('price'))
  const save = () => screen.getByTestId('CurrencySelector_Save')
  expect(save()).toBeDisabled()
  await fireEvent.press(screen.getByTestId('CurrencySelector_Change'))
  await fireEvent.press(screen.getByTestId('currency-jpy'))
  mockCall.mockRejectedValueOnce(Object.assign(new Error('refused'), {code: 'aborted'}))
  await fireEvent.press(save())
  expect(await screen.findByText('Something went wrong')).toBeOnTheScreen()
  expect(screen.getByText('JPY')).toBeOnTheScreen()

  await act(async () => new Promise(resolve => setTimeout(resolve, 1000)))
  await fireEvent.press(save())
  expect(mockCall).toHaveBeenLastCalledWith('community-updateCommunityProfile', {
    communityId: 'run',
    communityProfile: {presentmentCurrency: 'jpy'},
  })
  expect(client.getQueryData(CommunityStateQueryKey('run'))).toMatchObject({
    payments: {presentmentCurrency: 'jpy'},
  })
})

it('keeps the chosen currency while the user asks support about it', async () => {
  const showScreen = await open()
  await fireEvent.press(screen.getByTestId('price'))
  await fireEvent.press(screen.getByTestId('CurrencySelector_Change'))
  await fireEvent.press(screen.getByTestId('currency-jpy'))
  await fireEvent.press(screen.getByText('Zorvi Support.'))
  expect(goToSupportChat).toHaveBeenCalled()
  // The chat covers the screen.
  await showScreen(false)
  expect(screen.queryByText('JPY')).toBeNull()
  await showScreen(true)
  expect(screen.getByText('JPY')).toBeOnTheScreen()
})
