import {NavigationContainer} from '@react-navigation/native'
import {configureStore} from '@reduxjs/toolkit'
import {QueryClientProvider} from '@tanstack/react-query'
import {render, screen} from '@testing-library/react-native'
import {Provider} from 'react-redux'
import {createQueryClient} from '@/model/data/calls/queryClient'
import {type CommunityState, CommunityStateQueryKey} from '@/model/groups/useCommunityStateQuery'
import {rootReducer} from '@/model/root/rootReducer'
import {BenefitsDetailsCta} from './BenefitsDetailsCta'

it.each([
  ['says which roles unlock a hidden code', false, 1],
  ['doesn’t advertise an offer for secret roles', true, 0],
])('%s', async (_, secret, count) => {
  const client = createQueryClient()
  client.setQueryData<CommunityState>(CommunityStateQueryKey('run'), {
    communityRoles: [{id: 'captains', name: 'Captains', secret}],
  })
  const benefit = {
    benefitId: 'shoes',
    communityId: 'run',
    roleIds: {captains: true},
    type: 'exclusive',
    url: 'https://shoes.example',
  }
  await render(
    <QueryClientProvider client={client}>
      <Provider store={configureStore({reducer: rootReducer})}>
        <NavigationContainer>
          <BenefitsDetailsCta benefit={benefit} />
        </NavigationContainer>
      </Provider>
    </QueryClientProvider>,
  )
  expect(screen.queryAllByText('Captains')).toHaveLength(count)
  expect(screen.queryAllByText('Visit')).toHaveLength(count)
})
