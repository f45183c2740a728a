import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {renderHook} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {SignedInAction} from '@/model/auth/authActions'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {rootReducer} from '@/model/root/rootReducer'
import {useEventAlbumUserPermissions} from './useEventAlbumUserPermissions'

let mockGoing = ''
jest.mock('@/model/events/openEvent/useEventAttendance', () => ({
  useEventAttendance: () => ({me: {going: mockGoing}}),
}))

const store = configureStore({reducer: rootReducer})
store.dispatch(SignedInAction('me'))
const client = createQueryClient()
const wrapper = ({children}: {children: ReactNode}) => (
  <QueryClientProvider client={client}>
    <Provider store={store}>{children}</Provider>
  </QueryClientProvider>
)

it.each([
  ['invited', true],
  ['maybe', true],
  ['no', false],
])('a guest who answered “%s” may see a personal event’s album: %p', async (going, expected) => {
  mockGoing = going
  const event = {eventId: 'run', ownerId: 'ana'}
  const {result} = await renderHook(() => useEventAlbumUserPermissions({event}), {wrapper})
  expect(result.current[1].read).toBe(expected)
})
