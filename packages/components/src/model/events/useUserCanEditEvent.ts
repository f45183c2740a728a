import {useSelector} from 'react-redux'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {selectIsZorviAdmin} from '@/model/store/uiSelectors'
import type {EventRecord} from './eventRecords'
import {SharedEventUtils} from './SharedEventUtils'

type EventAndUser = {
  /** The group of the current screen. If given, only events of this group can be edited. */
  communityId?: string
  event?: EventRecord | null
  userId: string
}

/** Former members can't manage the group's events, even if an old event still lists them as a host. */
export const useIsInGroupOfEvent = (event: EventRecord | null | undefined) => {
  const communityIds = useSelector(selectActiveUserCommunityIds)
  return !event?.communityId || communityIds.includes(event.communityId)
}

/** Whether the user can edit an event, according to their permissions in the event's group. */
export const useUserCanEditEvent = ({communityId = '', event, userId}: EventAndUser) => {
  const isStaff = useSelector(selectIsZorviAdmin)
  const {data} = useCommunityStateQuery({communityId})
  const isInGroup = useIsInGroupOfEvent(event)
  if (!event || (communityId && communityId !== event.communityId)) return false
  const permissions = communityId ? data?.rolePermissions : null
  return (
    isStaff || (isInGroup && SharedEventUtils.HasOwnerPermissions({event, permissions, userId}))
  )
}
