import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveCommunityChanged, CommunityMembersLoaded} from '@/model/groups/groupsActions'
import {CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {rootReducer} from '@/model/root/rootReducer'
import {DirectoryStrips} from './DirectoryStrips'

jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual<object>('@react-navigation/native'),
  useIsFocused: () => false,
}))

it('shows an empty leaderboard to members who may not see check-ins', async () => {
  const client = createQueryClient()
  client.setQueryData(CommunityStateQueryKey('run'), {})
  const store = configureStore({reducer: rootReducer})
  store.dispatch(ActiveCommunityChanged('run'))
  const members = {ana: {fullName: 'Ana', metrics: {currentMonthEventAttendanceCount: 3}}}
  store.dispatch(CommunityMembersLoaded({communityId: 'run', members}))
  await render(
    <QueryClientProvider client={client}>
      <Provider store={store}>
        <DirectoryStrips communityId="run" isLargeGroup />
      </Provider>
    </QueryClientProvider>,
  )
  expect(screen.getByText(/No check-ins yet!/)).toBeOnTheScreen()
  expect(screen.queryByText('View all')).toBeNull()
})
