import {useState} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveCommunityId} from './communitiesSelectors'

/**
 * The group that was active when a form was opened. A link may activate another group while the user is
 * typing, and the input must not be saved there.
 */
export const useInitialGroupId = () => {
  const activeId = useSelector(selectActiveCommunityId)
  const [initialId] = useState(activeId)
  return initialId
}
