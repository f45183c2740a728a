import {useState} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from '../../groups/communitiesSelectors'

/**
 * The group whose settings were opened. A link may make another group the active one while something
 * is typed here, which must not land there.
 */
export const useOpenedGroupId = () => {
  const activeId = useSelector(selectActiveCommunityId)
  const [openedId] = useState(activeId)
  return openedId
}
