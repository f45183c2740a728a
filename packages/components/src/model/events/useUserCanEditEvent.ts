import {useSelector} from 'react-redux'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {selectIsZorviAdmin} from '@/model/store/uiSelectors'
import type {EventRecord} from './eventRecords'
import {SharedEventUtils} from './SharedEventUtils'

type EventAndUser = {
  /** Of the screen. An event of another group can't be edited in it. */
  communityId?: string
  event?: EventRecord | null
  userId: string
}

/** Whoever has left a group runs none of its events any more, though a past one still names them. */
export const useIsInGroupOfEvent = (event: EventRecord | null | undefined) => {
  const communityIds = useSelector(selectActiveUserCommunityIds)
  return !event?.communityId || communityIds.includes(event.communityId)
}

/** Whether the person runs an event. What they may do in the event's own group decides. */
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
