import {useSelector} from 'react-redux'
import {useCommunityStateQuery} from '../data/useCommunityStateQuery'
import {selectIsZorviAdmin} from '../store/uiSelectors'
import type {EventRecord} from './eventRecords'
import {SharedEventUtils} from './SharedEventUtils'

type EventAndUser = {
  /** Of the screen. An event of another group can't be edited in it. */
  communityId?: string
  event?: EventRecord | null
  userId: string
}

/** Whether the person runs an event. What they may do in the event's own group decides. */
export const useUserCanEditEvent = ({communityId = '', event, userId}: EventAndUser) => {
  const isStaff = useSelector(selectIsZorviAdmin)
  const {data} = useCommunityStateQuery({communityId})
  if (!event || (communityId && communityId !== event.communityId)) return false
  const permissions = communityId ? data?.rolePermissions : null
  return isStaff || SharedEventUtils.HasOwnerPermissions({event, permissions, userId})
}
