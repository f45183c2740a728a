import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {type EventRecord, RsvpStatus} from '@/model/events/eventRecords'
import {type EventsRootState, selectAttendanceStatus} from '@/model/events/eventsSelectors'
import {useEventAttendance} from '@/model/events/openEvent/useEventAttendance'
import {useEventAccess} from '@/model/events/openEvent/useEventAccess'
import {SharedEventUtils} from '@/model/events/SharedEventUtils'
import {useUserCanEditEvent} from '@/model/events/useUserCanEditEvent'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'

export type MediaAlbumPermissions = {
  create: boolean
  deleteAny: boolean
  deleteOwn: boolean
  read: boolean
}

/** The user's permissions for an event's album, and whether they are still loading. */
export const useEventAlbumUserPermissions = ({
  event,
}: {
  event?: EventRecord | null
}): [isLoading: boolean, permissions: MediaAlbumPermissions] => {
  const communityId = event?.communityId ?? ''
  const userId = useSelector(selectActiveUserId)
  const {communityIds, roleIds} = useEventAccess(communityId)
  const {data} = useCommunityStateQuery({communityId})
  const eventId = event?.eventId ?? ''
  const attendance = useEventAttendance(eventId)
  const hasAnswered = useSelector(
    (state: EventsRootState) => selectAttendanceStatus(state, eventId) !== undefined,
  )
  const canEdit = useUserCanEditEvent({communityId, event, userId})

  const answer = attendance?.[userId]
  const deleteAny = canEdit || !!event?.hostUserIds?.[userId]
  // Anyone with the link can decline a personal event. This doesn't give access to its album.
  const hasDeclined = communityId === '' && answer?.going === RsvpStatus.NOT_GOING
  const read =
    deleteAny ||
    answer?.going === RsvpStatus.GOING ||
    (!hasDeclined && SharedEventUtils.HasReadPermissions(event, answer, communityIds, roleIds))
  const isGroupLoading = communityId !== '' && data === undefined
  return [
    // Loading has also finished if access to the attendance was denied.
    !eventId || isGroupLoading || !(attendance || hasAnswered),
    {create: read, deleteAny, deleteOwn: true, read},
  ]
}
