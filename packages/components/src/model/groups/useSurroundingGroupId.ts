import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from './communitiesSelectors'
import {CommunityContext} from './CommunityContext'

/**
 * The group of the surrounding screen. It isn't always the active one: users also open events of other groups,
 * for example from "My events".
 */
export const useSurroundingGroupId = () => {
  const activeId = useSelector(selectActiveCommunityId)
  return useContext(CommunityContext).communityId || activeId
}
