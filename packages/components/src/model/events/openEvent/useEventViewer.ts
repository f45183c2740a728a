import {useContext} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {selectIsZorviAdmin} from '@/model/store/uiSelectors'
import {RsvpStatus} from '../eventRecords'
import {type EventsRootState, selectAttendanceStatus} from '../eventsSelectors'
import {HasReadPermissions} from '../rules/eventRights'
import {useIsInGroupOfEvent, useUserCanEditEvent} from '../useUserCanEditEvent'
import {useUserCanInviteToEvent} from '../useUserCanInviteToEvent'
import {ActiveEventContext} from './ActiveEventContext'
import {useEventAccess} from './useEventAccess'

const rsvpsWithAccess: readonly string[] = [
  RsvpStatus.GOING,
  RsvpStatus.INTERESTED,
  RsvpStatus.INVITED,
]

/** The signed-in user's RSVP and permissions for the event of the surrounding page. */
export const useEventViewer = () => {
  const [{event, eventAttendance, eventId, isForOutsiders, isStandalone}] =
    useContext(ActiveEventContext)
  const isStaff = useSelector(selectIsZorviAdmin)
  const userId = useSelector(selectActiveUserId)
  const communityId = event?.communityId ?? ''
  const {data: communityState} = useCommunityStateQuery({communityId})
  const {communityIds, roleIds} = useEventAccess(communityId)
  const rsvp = eventAttendance?.[userId]
  const isAttendanceKnown = useSelector(
    (state: EventsRootState) => selectAttendanceStatus(state, eventId) !== undefined,
  )
  const isHost = useIsInGroupOfEvent(event) && !!event?.hostUserIds?.[userId]
  const isMember = !isForOutsiders && HasReadPermissions(event, rsvp, communityIds, roleIds)
  return {
    rsvp,
    communityId,
    communityState,
    /** Whether the user may see the chat and the attendees. */
    hasPermissions:
      isStaff ||
      isHost ||
      isMember ||
      rsvpsWithAccess.includes(rsvp?.going ?? '') ||
      (isStandalone && userId !== ''),
    /** False until it is known whether the user is registered. */
    isRsvpKnown: userId === '' || eventAttendance !== null || isAttendanceKnown,
    isEventAdmin: useUserCanEditEvent({communityId, event, userId}),
    isHost,
    isMember,
    mayInvite: useUserCanInviteToEvent({
      event,
      rolePermissions: communityState?.rolePermissions,
      userId,
    }),
    userId,
  }
}
