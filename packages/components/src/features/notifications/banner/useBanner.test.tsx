import {configureStore} from '@reduxjs/toolkit'
import {act, renderHook} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {Notifications_InApp_Updated} from '@/model/notifications/notificationsSlice'
import {rootReducer} from '@/model/root/rootReducer'
import {MINUTE} from '@/model/time/durations'
import {useBanner} from './useBanner'

it('ignores a banner that has expired by the time it arrives', async () => {
  const store = configureStore({reducer: rootReducer})
  const openedAt = Date.now()
  const {result} = await renderHook(() => useBanner(), {
    wrapper: ({children}) => <Provider store={store}>{children}</Provider>,
  })
  jest.spyOn(Date, 'now').mockReturnValue(openedAt + 20 * MINUTE)
  const send = (id: string, timestampExpiration: number) =>
    act(() => store.dispatch(Notifications_InApp_Updated({[id]: {timestampExpiration}})))
  await send('late', openedAt + 10 * MINUTE)
  expect(result.current.sent).toBeNull()
  await send('timely', openedAt + 30 * MINUTE)
  expect(result.current.sent?.id).toBe('timely')
})
