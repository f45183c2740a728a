import type {ComponentProps} from 'react'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import {useOpenedGroupId} from '@/model/groups/useOpenedGroupId'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'

type GroupFormGuardProps = Pick<ComponentProps<typeof LeaveGuard>, 'isArmed' | 'texts'>

/**
 * Asks before unsaved changes of a group are left. A link has opened another group by then: whoever
 * stays goes on in this one.
 */
export function GroupFormGuard(props: GroupFormGuardProps) {
  const dispatch = useAppDispatch()
  const communityId = useOpenedGroupId()
  const returnToGroup = () => {
    if (communityId) dispatch(ActiveCommunityChanged(communityId))
  }
  return <LeaveGuard {...props} onStay={returnToGroup} />
}
