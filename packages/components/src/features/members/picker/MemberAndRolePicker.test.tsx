import {configureStore} from '@reduxjs/toolkit'
import {act, fireEvent, render, screen} from '@testing-library/react-native'
import {PaperProvider} from 'react-native-paper'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {Provider} from 'react-redux'
import {CommunityMembersLoaded} from '@/model/groups/groupsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {TestId} from '@/ui/testIds/TestId'
import {MemberAndRolePicker} from './MemberAndRolePicker'

jest.mock('@/model/data/database/loadAndSubscribe', () => ({loadAndSubscribe: jest.fn()}))
jest.mock('@/model/groups/useSurroundingGroupId', () => ({useSurroundingGroupId: () => 'run'}))

const metrics = {
  frame: {height: 800, width: 400, x: 0, y: 0},
  insets: {bottom: 0, left: 0, right: 0, top: 0},
}

it('finds nobody only once the members have loaded', async () => {
  const store = configureStore({reducer: rootReducer})
  await render(
    <Provider store={store}>
      <SafeAreaProvider initialMetrics={metrics}>
        <PaperProvider>
          <MemberAndRolePicker
            entityType="roleMember"
            existingMembers={new Set()}
            onSave={jest.fn()}
          />
        </PaperProvider>
      </SafeAreaProvider>
    </Provider>,
  )
  await fireEvent.changeText(
    screen.getByTestId(TestId.MemberRoles_ManageMembers_SearchInput),
    'Ben',
  )
  expect(screen.queryByText(/No results/)).toBeNull()
  const members = {aiko: {fullName: 'Aiko', updatedAt: 1}}
  await act(async () => void store.dispatch(CommunityMembersLoaded({communityId: 'run', members})))
  expect(screen.getByText(/No results/)).toBeOnTheScreen()
})
