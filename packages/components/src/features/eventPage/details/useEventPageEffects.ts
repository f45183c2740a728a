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

/** The group in whose context the user should see the event: the first hosting group they belong to. */
const findOwnHostingGroup = (
  event: EventRecord,
  communityIds: readonly string[],
): string | undefined => {
  const partners = Object.entries(event.collaborators ?? {})
    .filter(([, {status}]) => status === EventCollaboratorStatus.ACCEPTED)
    .map(([communityId]) => communityId)
  return [event.communityId ?? '', ...partners].find(id => id && communityIds.includes(id))
}

/**
 * Redirects to the event page in the user's own group if the event was opened in another group's context.
 * Waits while the registration flow is open.
 */
const useRedirectToOwnGroup = (isDisabled: boolean) => {
  const navigation = useZorviNavigation()
  const [{event, eventId, isDraft, isStandalone, showRegistrationFlow}] =
    useContext(ActiveEventContext)
  const {communityId: contextGroupId} = useContext(CommunityContext)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const {isMember} = useEventViewer()
  const target = event && !isStandalone ? findOwnHostingGroup(event, communityIds) : undefined
  const isBlocked = isDisabled || !event || isDraft || showRegistrationFlow
  const isSharedByOwnGroups = isMember && !!event?.collaborators
  const shouldLeaveGroup = isStandalone && contextGroupId !== '' && !isSharedByOwnGroups
  const shouldChangeGroup =
    !isStandalone &&
    (contextGroupId === '' || (isSharedByOwnGroups && !communityIds.includes(contextGroupId))) &&
    target !== undefined &&
    target !== contextGroupId

  const redirect = useEffectEvent(() => {
    if (shouldLeaveGroup) navigation.goToMyEvents_EventDetails({eventId})
    else if (target)
      navigation.goToDeepLink(ZorviLinks.Event_Details(target, eventId), {replace: true})
  })
  const shouldRedirect = !isBlocked && (shouldLeaveGroup || shouldChangeGroup)
  useEffect(() => {
    if (shouldRedirect) redirect()
  }, [shouldRedirect])
}

/** Attaches the event page's listeners, marks its notifications as read, and redirects to the right group. */
export const useEventPageEffects = ({disableRedirect}: {disableRedirect: boolean}) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const checkVersion = useMinCodeVersion()
  const [{event, eventId}] = useContext(ActiveEventContext)
  const {communityId: contextGroupId} = useContext(CommunityContext)
  const {communityId, hasPermissions, isEventAdmin, isHost, userId} = useEventViewer()
  const hasReadAcl = useSelector((state: EventsRootState) => selectAllEventReadAcls(state)[eventId])
  const {refetch} = useEventQuery(eventId)
  const {mutate: markRead} = useReadInboxNotificationMutation({userId})
  const isCollaborative = !!event?.collaborators
  const minCodeVersion = event?.minCodeVersion
  useRedirectToOwnGroup(disableRedirect)

  useEffect(() => void refetch(), [refetch])
  useEffect(() => void checkVersion(minCodeVersion), [checkVersion, minCodeVersion])
  useEffect(() => {
    if (userId && eventId) markRead({notificationId: `event_${eventId}`})
  }, [eventId, markRead, userId])
  useEffect(() => {
    dispatch(MembersFirebase.AttachActiveCommunityMemberListener(contextGroupId, userId))
  }, [dispatch, contextGroupId, userId])
  useEffect(() => {
    // Also reattaches listeners that were denied before the user got access.
    if (hasPermissions || hasReadAcl) dispatch(AttachListenersForEvent(eventId))
  }, [dispatch, eventId, hasPermissions, hasReadAcl])
  useEffect(() => {
    if (isEventAdmin) dispatch(EventsFirebase.EventPaymentListener_ForEvent({communityId, eventId}))
  }, [communityId, dispatch, eventId, isEventAdmin])
  useEffect(() => {
    if (isEventAdmin || isHost) dispatch(EventsFirebase.EventNotesListener_ForEvent(eventId))
  }, [dispatch, eventId, isEventAdmin, isHost])
  useEffect(() => {
    if (!isCollaborative || !userId || !eventId) return
    // The back end stores whether the user may read a co-hosted event, which the database rules check.
    FirebaseFunctionsCallable({
      logger,
      name: 'events-updateReadAcls',
      payload: {eventId},
    }).catch(() => undefined)
    dispatch(EventsFirebase.AttachEventReadAclListener(eventId))
  }, [dispatch, eventId, isCollaborative, logger, userId])
}
