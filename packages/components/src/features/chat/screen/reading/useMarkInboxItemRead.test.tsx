import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {act, renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {AppState, type AppStateStatus} from 'react-native'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {ThreadListItem} from '../../list/threadListItems'
import {useMarkInboxItemRead} from './useMarkInboxItemRead'

jest.mock('@react-navigation/native', () => ({useIsFocused: () => true}))
jest.mock('@/model/data/calls/FirebaseFunctionsCallable')

const client = new QueryClient()
const wrapper = ({children}: {children: ReactNode}) => (
  <QueryClientProvider client={client}>{children}</QueryClientProvider>
)

it('marks a mention that arrives in the background as read only when the user returns', async () => {
  jest.useFakeTimers()
  let notify: (state: AppStateStatus) => void = () => {}
  jest.spyOn(AppState, 'addEventListener').mockImplementation((_, listener) => {
    notify = listener
    return {remove: jest.fn()} as unknown as ReturnType<typeof AppState.addEventListener>
  })
  const moveTo = (state: AppStateStatus) =>
    act(async () => {
      AppState.currentState = state
      notify(state)
    })
  const calls = () => jest.mocked(FirebaseFunctionsCallable).mock.calls.length
  AppState.currentState = 'active'
  const {rerender} = await renderHook(useMarkInboxItemRead, {initialProps: [], wrapper})
  expect(calls()).toBe(1)

  await moveTo('background')
  const mention = {createdAt: 5, flags: {announce: true}, type: 'message'} as ThreadListItem
  await rerender([mention])
  expect(calls()).toBe(1)
  await moveTo('active')
  expect(calls()).toBe(2)
})
