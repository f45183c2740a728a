import {configureStore} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {fireEvent, render, screen, waitFor} from '@testing-library/react-native'
import {useState} from 'react'
import {Text} from 'react-native'
import {Provider} from 'react-redux'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {ReorderContextProvider} from './ReorderContext'
import {ReorderDismissable} from './ReorderDismissable'
import {ReorderItem} from './ReorderItem'
import type {ItemSwap} from './useSwapItemsMutation'

const mockShowSnackbar = jest.fn()
const mockCountInteraction = jest.fn()
jest.mock('@/model/analytics/counters', () => ({
  IncrementUserInteraction: (name: string) => () => mockCountInteraction(name),
}))
jest.mock('@/model/data/calls/FirebaseFunctionsCallable')
jest.mock('@/ui/overlays/snackbar/useShowSnackbar', () => ({
  useShowSnackbar: () => mockShowSnackbar,
}))

const callable = jest.mocked(FirebaseFunctionsCallable)
const state = {auth: {}, communities: {FIELD_ACTIVE_COMMUNITY_ID: 'hikers'}}

function Roles({enabled = true}: {enabled?: boolean}) {
  const [ids, setIds] = useState(['A', 'B', 'C'])
  const swap = ({itemId, otherItemId}: ItemSwap) =>
    setIds(current =>
      current.map(id => (id === itemId ? otherItemId : id === otherItemId ? itemId : id)),
    )
  return (
    <ReorderContextProvider contentType="roles" enabled={enabled} onMutate={swap}>
      <ReorderDismissable>
        <Text testID="order">{ids.join('')}</Text>
        {ids.map(id => (
          <ReorderItem id={id} key={id}>
            {({isSelected, ...presses}) => (
              <Text {...presses}>{isSelected ? `${id} picked` : id}</Text>
            )}
          </ReorderItem>
        ))}
      </ReorderDismissable>
    </ReorderContextProvider>
  )
}

const renderRoles = (enabled?: boolean) =>
  render(
    <Provider store={configureStore({preloadedState: state, reducer: () => state})}>
      <QueryClientProvider client={new QueryClient()}>
        <Roles enabled={enabled} />
      </QueryClientProvider>
    </Provider>,
  )

beforeEach(() => jest.clearAllMocks())

it('swaps the selected item with the next one pressed', async () => {
  callable.mockResolvedValue({data: null})
  await renderRoles()
  await fireEvent(screen.getByText('A'), 'longPress')
  await fireEvent.press(screen.getByText('C'))
  expect(screen.getByTestId('order')).toHaveTextContent('CBA')
  expect(screen.queryByText(/picked/)).toBeNull()
  expect(callable).toHaveBeenCalledWith(
    expect.objectContaining({
      name: 'content-swapItemsOrder',
      payload: {communityId: 'hikers', contentType: 'roles', itemId: 'A', otherItemId: 'C'},
    }),
  )
  await waitFor(() => expect(mockCountInteraction).toHaveBeenCalledWith('Roles_HideReorderHelper'))
})

it('undoes the swap and shows an error when it fails', async () => {
  callable.mockRejectedValue(new Error('offline'))
  await renderRoles()
  await fireEvent(screen.getByText('A'), 'longPress')
  await fireEvent.press(screen.getByText('B'))
  await waitFor(() => expect(mockShowSnackbar).toHaveBeenCalledTimes(1))
  expect(screen.getByTestId('order')).toHaveTextContent('ABC')
  expect(mockCountInteraction).not.toHaveBeenCalled()
})

it('sends swaps one after the other, since their order matters', async () => {
  let answer = () => {}
  callable.mockReturnValue(new Promise(resolve => (answer = () => resolve({data: null}))))
  await renderRoles()
  for (const [picked, other] of [
    ['A', 'B'],
    ['B', 'C'],
  ] as const) {
    await fireEvent(screen.getByText(picked), 'longPress')
    await fireEvent.press(screen.getByText(other))
  }
  expect(screen.getByTestId('order')).toHaveTextContent('CAB')
  expect(callable).toHaveBeenCalledTimes(1)
  answer()
  await waitFor(() => expect(callable).toHaveBeenCalledTimes(2))
})

it('swaps the selected item with itself when it is pressed again', async () => {
  callable.mockResolvedValue({data: null})
  await renderRoles()
  await fireEvent(screen.getByText('A'), 'longPress')
  await fireEvent.press(screen.getByText('A picked'))
  expect(screen.getByTestId('order')).toHaveTextContent('ABC')
  expect(screen.queryByText(/picked/)).toBeNull()
  expect(callable).toHaveBeenCalledWith(
    expect.objectContaining({payload: expect.objectContaining({itemId: 'A', otherItemId: 'A'})}),
  )
})

it('deselects the item when the user presses outside the items', async () => {
  await renderRoles()
  await fireEvent(screen.getByText('A'), 'longPress')
  await fireEvent.press(screen.getByTestId('order'))
  expect(screen.queryByText(/picked/)).toBeNull()
  expect(callable).not.toHaveBeenCalled()
})

it("doesn't select items while disabled", async () => {
  await renderRoles(false)
  await fireEvent(screen.getByText('A'), 'longPress')
  expect(screen.queryByText(/picked/)).toBeNull()
})
