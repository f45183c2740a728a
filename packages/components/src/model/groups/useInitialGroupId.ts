import {useState} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from './communitiesSelectors'

/**
 * The group in which a form was opened. A link may make another group the active one while something
 * is typed here, which must not land there.
 */
export const useInitialGroupId = () => {
  const activeId = useSelector(selectActiveCommunityId)
  const [initialId] = useState(activeId)
  return initialId
}
