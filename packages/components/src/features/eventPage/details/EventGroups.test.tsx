import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {ActiveEventContext, noActiveEvent} from '@/model/events/openEvent/ActiveEventContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {ActiveCommunityChanged, CommunityProfileLoaded} from '@/model/groups/groupsActions'
import {rootReducer} from '@/model/root/rootReducer'
import {EventCollaborators} from './EventGroups'

jest.mock('@/model/data/database/attachListener', () => ({attachListener: jest.fn()}))
jest.mock('@/model/events/openEvent/useEventViewer', () => ({
  useEventViewer: () => ({communityId: 'garden', isMember: true}),
}))

it('names the other hosting group to members who open the event while that group is active', async () => {
  const store = configureStore({reducer: rootReducer})
  for (const communityId of ['garden', 'runners']) {
    store.dispatch(CommunityProfileLoaded({communityId, profile: {communityName: communityId}}))
  }
  store.dispatch(ActiveCommunityChanged('runners'))
  const event = {collaborators: {runners: {status: 'accepted'}}, communityId: 'garden'}
  await render(
    <QueryClientProvider client={createQueryClient()}>
      <Provider store={store}>
        <CommunityContext value={{communityId: 'garden', communityProfile: null}}>
          <ActiveEventContext value={[{...noActiveEvent, event}, () => undefined]}>
            <EventCollaborators />
          </ActiveEventContext>
        </CommunityContext>
      </Provider>
    </QueryClientProvider>,
  )
  expect(screen.getByText('runners')).toBeOnTheScreen()
  expect(screen.queryByText('garden')).toBeNull()
})
