import {
  type CommunitiesRootState,
  selectActiveCommunityId,
} from '@/model/groups/communitiesSelectors'
import {navigatorRef} from '@/model/navigation/RootNavigation'
import {pathOfState} from './pathOfState'

/** Leads back to where the person is; empty before there are screens. */
export const pathOfOpenScreen = (state: Pick<CommunitiesRootState, 'communities'>) => {
  const screens = navigatorRef.isReady() ? navigatorRef.getRootState() : undefined
  return screens ? pathOfState(screens, {communityId: selectActiveCommunityId(state)}) : ''
}
