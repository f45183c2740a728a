import {useContext, useEffect, useEffectEvent} from 'react'
import {useSelector} from 'react-redux'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {useMinCodeVersion} from '@/model/device/useMinCodeVersion'
import {type EventRecord, EventCollaboratorStatus} from '@/model/events/eventRecords'
import {AttachListenersForEvent, EventsFirebase} from '@/model/events/EventsFirebase'
import {type EventsRootState, selectAllEventReadAcls} from '@/model/events/eventsSelectors'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventViewer} from '@/model/events/openEvent/useEventViewer'
import {useEventQuery} from '@/model/events/queries/useEventQuery'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useReadInboxNotificationMutation} from '@/model/notifications/inbox/useReadInboxNotificationMutation'
import {useAppDispatch} from '@/model/store/useAppDispatch'

/** The group in whose frame somebody should see an event: their own one, where they have it. */
const findFrameOfEvent = (
  event: EventRecord,
  communityIds: readonly string[],
): string | undefined => {
  const partners = Object.entries(event.collaborators ?? {})
    .filter(([, {status}]) => status === EventCollaboratorStatus.ACCEPTED)
    .map(([communityId]) => communityId)
  return [event.communityId ?? '', ...partners].find(id => id && communityIds.includes(id))
}

/** Moves whoever opened an event in another group's frame to their own; never in the middle of a registration. */
const useRightFrame = (isDisabled: boolean) => {
  const navigation = useZorviNavigation()
  const [{event, eventId, isDraft, isStandalone, showRegistrationFlow}] =
    useContext(ActiveEventContext)
  const {communityId: hostingId} = useContext(CommunityContext)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const {isMember} = useEventViewer()
  const target = event && !isStandalone ? findFrameOfEvent(event, communityIds) : undefined
  const isWaiting = isDisabled || !event || isDraft || showRegistrationFlow
  const isSharedByOwnGroups = isMember && !!event?.collaborators
  const shouldLeaveGroup = isStandalone && hostingId !== '' && !isSharedByOwnGroups
  const shouldChangeGroup =
    !isStandalone &&
    (hostingId === '' || (isSharedByOwnGroups && !communityIds.includes(hostingId))) &&
    target !== undefined &&
    target !== hostingId

  const move = useEffectEvent(() => {
    if (shouldLeaveGroup) navigation.goToMyEvents_EventDetails({eventId})
    else if (target) navigation.goToDeepLink(ZorviLinks.Event_Details(target, eventId))
  })
  const shouldMove = !isWaiting && (shouldLeaveGroup || shouldChangeGroup)
  useEffect(() => {
    if (shouldMove) move()
  }, [shouldMove])
}

/** What the page of an event keeps up to date, and what its opening settles. */
export const useEventFrame = ({disableRedirect}: {disableRedirect: boolean}) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const checkVersion = useMinCodeVersion()
  const [{event, eventId}] = useContext(ActiveEventContext)
  const {communityId: hostingId} = useContext(CommunityContext)
  const {communityId, hasPermissions, isEventAdmin, isHost, userId} = useEventViewer()
  const isOpened = useSelector((state: EventsRootState) => selectAllEventReadAcls(state)[eventId])
  const {refetch} = useEventQuery(eventId)
  const {mutate: markRead} = useReadInboxNotificationMutation({userId})
  const isCollaborative = !!event?.collaborators
  const minCodeVersion = event?.minCodeVersion
  useRightFrame(disableRedirect)

  useEffect(() => void refetch(), [refetch])
  useEffect(() => void checkVersion(minCodeVersion), [checkVersion, minCodeVersion])
  useEffect(() => {
    if (userId && eventId) markRead({notificationId: `event_${eventId}`})
  }, [eventId, markRead, userId])
  useEffect(() => {
    dispatch(MembersFirebase.AttachActiveCommunityMemberListener(hostingId, userId))
  }, [dispatch, hostingId, userId])
  useEffect(() => {
    // Somebody who was refused before may have been let in meanwhile.
    if (hasPermissions || isOpened) dispatch(AttachListenersForEvent(eventId))
  }, [dispatch, eventId, hasPermissions, isOpened])
  useEffect(() => {
    if (isEventAdmin) dispatch(EventsFirebase.EventPaymentListener_ForEvent({communityId, eventId}))
  }, [communityId, dispatch, eventId, isEventAdmin])
  useEffect(() => {
    if (isEventAdmin || isHost) dispatch(EventsFirebase.EventNotesListener_ForEvent(eventId))
  }, [dispatch, eventId, isEventAdmin, isHost])
  useEffect(() => {
    if (!isCollaborative || !userId || !eventId) return
    // The database then opens what the viewer's group may see.
    FirebaseFunctionsCallable({
      logger,
      name: 'events-updateReadAcls',
      payload: {eventId},
    }).catch(() => undefined)
    dispatch(EventsFirebase.AttachEventReadAclListener(eventId))
  }, [dispatch, eventId, isCollaborative, logger, userId])
}
