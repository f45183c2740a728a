import {combineReducers, configureStore} from '@reduxjs/toolkit'
import {QueryClient, QueryClientProvider} from '@tanstack/react-query'
import {fireEvent, render, renderHook, screen, waitFor} from '@testing-library/react-native'
import type {ReactNode} from 'react'
import {Provider} from 'react-redux'
import {
  FeedbackFirebase,
  useCommunityFeedbackQuery,
} from '@/model/content/feedback/FeedbackFirebase'
import {sharedRootReducerConfig} from '@/model/root/rootReducer'
import {InboxNotificationItem} from './InboxNotificationItem'

jest.mock('@/model/navigation/useZorviNavigation')
jest.mock('@/model/notifications/inbox/InboxFirebase', () => ({
  InboxFirebase: {MarkOneRead: async () => undefined},
}))
jest.mock('@/ui/overlays/snackbar/useShowSnackbar', () => ({useShowSnackbar: () => jest.fn()}))

it('opens new feedback, even if the list was loaded shortly before', async () => {
  const store = configureStore({reducer: combineReducers(sharedRootReducerConfig())})
  const client = new QueryClient()
  const wrapper = ({children}: {children: ReactNode}) => (
    <Provider store={store}>
      <QueryClientProvider client={client}>{children}</QueryClientProvider>
    </Provider>
  )
  const read = jest.spyOn(FeedbackFirebase, 'GetCommunityFeedback').mockResolvedValue({})
  const openList = () => renderHook(() => useCommunityFeedbackQuery('hikers'), {wrapper})
  const {result, unmount} = await openList()
  await waitFor(() => expect(result.current.isSuccess).toBe(true))
  await unmount()

  const item = {
    notificationId: 'feedback_hikers',
    title: 'Hikers',
    type: 'Feedback_Submitted',
  } as const
  await render(<InboxNotificationItem inboxNotification={item} />, {wrapper})
  await fireEvent.press(screen.getByText('Hikers'))
  await openList()
  expect(read).toHaveBeenCalledTimes(2)
})
