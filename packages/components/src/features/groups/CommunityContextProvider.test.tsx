import {render, screen} from '@testing-library/react-native'
import {useContext} from 'react'
import {Text} from 'react-native'
import {PaperProvider} from 'react-native-paper'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {CommunityContextProvider} from './CommunityContextProvider'

jest.mock('@/model/groups/profile/useCommunityProfile', () => ({
  useCommunityProfile: () => null,
}))

it('a sheet gets the group of the screen that opens it', async () => {
  function GroupId() {
    return <Text>{useContext(CommunityContext).communityId}</Text>
  }
  await render(
    <PaperProvider>
      <CommunityContextProvider communityId="outer">
        <CommunityContextProvider communityId="walkers">
          <ZorviContextualMenu visible>
            <GroupId />
          </ZorviContextualMenu>
        </CommunityContextProvider>
      </CommunityContextProvider>
    </PaperProvider>,
  )
  expect(screen.getByText('walkers')).toBeOnTheScreen()
})
