import {NavigationContext} from '@react-navigation/native'
import {useQueryClient} from '@tanstack/react-query'
import {type ReactNode, useContext, useEffect, useMemo, useRef, useState} from 'react'
import {useSelector} from 'react-redux'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {selectActiveUserCommunityIds} from '@/model/auth/settings/userSettingsSelectors'
import {AttachListenersForOnePrivateChat} from '@/model/chat/content/threadListeners'
import {
  type EventAttendance,
  type EventRecord,
  type ListedRegistrationType,
  RsvpStatus,
} from '@/model/events/eventRecords'
import {ActiveEventChanged} from '@/model/events/eventsActions'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {type EventsRootState, selectEventNotes} from '@/model/events/eventsSelectors'
import {
  ActiveEventContext,
  type ActiveEventState,
  closedScreenState,
} from '@/model/events/openEvent/ActiveEventContext'
import {useEventAttendance} from '@/model/events/openEvent/useEventAttendance'
import {InvalidateEventLists} from '@/model/events/queries/invalidateEvents'
import {isEventGone, useEventQuery} from '@/model/events/queries/useEventQuery'
import {
  EventRegistrationTypesQueryKey,
  useEventRegistrationTypesQuery,
} from '@/model/events/queries/useEventRegistrationTypesQuery'
import {IsPersonalEvent} from '@/model/events/rules/eventRights'
import {CommunitiesFirebase} from '@/model/groups/CommunitiesFirebase'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {selectStripeEventPayments} from '@/model/payments/stripeSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {OverlayContexts} from '@/ui/overlays/layers/overlayContexts'
import {ScreenInViewContext} from '@/ui/overlays/layers/screenInView'
import {findEventPrices} from './findEventPrices'

type ProviderProps = {
  children: ReactNode
  /** Used in the component gallery, where no event is loaded. */
  eventForTest?: EventRecord
  eventId: string
  /** Shows the event as non-members see it, even to members. */
  isForOutsiders?: boolean
}

const noTypes: ListedRegistrationType[] = []

/**
 * Refreshes the event lists when the open event turns out to be deleted. For personal events, nothing else
 * does.
 */
const useRefreshListsOnceGone = (isGone: boolean) => {
  const queryClient = useQueryClient()
  useEffect(() => {
    if (isGone) InvalidateEventLists(queryClient)
  }, [isGone, queryClient])
}

/** Provides the open event to the components below. The `key` resets all state when another event opens. */
export function ActiveEventContextProvider(props: ProviderProps) {
  return <SingleEventProvider key={props.eventId} {...props} />
}

function SingleEventProvider({
  children,
  eventForTest,
  eventId,
  isForOutsiders = false,
}: ProviderProps) {
  const wrapInOtherContexts = useContext(OverlayContexts)
  const [screen, setScreen] = useState(closedScreenState)
  const {data, error} = useEventQuery(eventId)
  const {data: types} = useEventRegistrationTypesQuery(eventId, {
    isRegistering: screen.showRegistrationFlow,
    isVisible: useContext(ScreenInViewContext),
  })
  const attendance = useAttendanceWithNotes(eventId)
  // A host may delete the event while the page is open.
  const isGone = isEventGone(error)
  useRefreshListsOnceGone(isGone)
  const event = isGone ? null : (data?.event ?? eventForTest ?? null)
  const isDraft = event?.isDraft ?? false
  useRegistrationTypesRefresh(eventId, attendance)
  const fullTypes = types?.fullTypes ?? noTypes
  const registrationTypes = types?.registrationTypes ?? noTypes
  useEventListeners(eventId, event)

  const userId = useSelector(selectActiveUserId)
  const eventPayment = useSelector(selectStripeEventPayments)[eventId]?.[userId]
  const {data: communityState} = useCommunityStateQuery({communityId: event?.communityId ?? ''})
  const isDiscounted = !!event && !event.hostUserIds?.[userId]

  const state: ActiveEventState = {
    ...screen,
    ...findEventPrices({
      event,
      eventDiscountPercent: isDiscounted
        ? (communityState?.roleBenefits?.eventDiscountPercent ?? 0)
        : 0,
      eventPayment,
      pendingGuests: screen.pendingGuests,
      pendingTypeId: screen.pendingNewRegistrationTypeId,
      registrationTypes: [...registrationTypes, ...fullTypes],
    }),
    event,
    eventAttendance: attendance,
    eventAttendanceMetadata: data?.eventAttendance ?? null,
    eventId: event?.eventId || eventId,
    fullTypes,
    isDraft,
    isForOutsiders,
    isStandalone: IsPersonalEvent(event),
    registrationTypes,
  }
  const value = [
    state,
    (change: Partial<typeof screen>) => setScreen(current => ({...current, ...change})),
  ] as const
  // Dialogs are rendered outside this provider, so they get its context separately.
  const wrapInContexts = (content: ReactNode) =>
    wrapInOtherContexts(<ActiveEventContext value={value}>{content}</ActiveEventContext>)
  return (
    <ActiveEventContext value={value}>
      <OverlayContexts value={wrapInContexts}>{children}</OverlayContexts>
    </ActiveEventContext>
  )
}

const countTakenPlaces = (attendance: EventAttendance) =>
  Object.values(attendance)
    .filter(({going}) => going === RsvpStatus.GOING)
    .reduce((sum, {guests = {}}) => sum + 1 + Object.keys(guests).length, 0)

/**
 * Reloads the registration types when the number of attendees changes, since a canceled registration can free
 * a place.
 */
const useRegistrationTypesRefresh = (eventId: string, attendance: EventAttendance | null) => {
  const queryClient = useQueryClient()
  const takenPlaces = attendance && countTakenPlaces(attendance)
  const lastTakenPlaces = useRef(takenPlaces)
  useEffect(() => {
    const previous = lastTakenPlaces.current
    lastTakenPlaces.current = takenPlaces
    if (previous === null || previous === takenPlaces) return
    void queryClient.invalidateQueries({queryKey: EventRegistrationTypesQueryKey(eventId)})
  }, [eventId, queryClient, takenPlaces])
}

/** Adds the notes that the user may read to the attendees' RSVPs. */
const useAttendanceWithNotes = (eventId: string) => {
  const attendance = useEventAttendance(eventId)
  const notes = useSelector((state: EventsRootState) => selectEventNotes(state, eventId))
  return useMemo(() => {
    if (!attendance) return null
    const rsvpsWithNotes = Object.entries(notes).flatMap(([userId, note]) =>
      note && attendance[userId] ? [[userId, {...attendance[userId], note}] as const] : [],
    )
    return {...attendance, ...Object.fromEntries(rsvpsWithNotes)}
  }, [attendance, notes])
}

/** Attaches listeners for the open event. Drafts have no chat and no attendees. */
const useEventListeners = (eventId: string, event: EventRecord | null) => {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const navigation = useContext(NavigationContext)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const userId = useSelector(selectActiveUserId)
  const isKnown = event !== null
  const isPublished = isKnown && !event.isDraft
  const communityId = event?.communityId

  useEffect(() => {
    // Reattached when the user's groups change: after leaving one, they may still have access through a
    // co-hosting group.
    if (isKnown) dispatch(EventsFirebase.AttachEventListener(eventId, queryClient))
  }, [communityIds, dispatch, eventId, isKnown, queryClient])

  useEffect(() => {
    // Needed on all pages of the event: a registration can be canceled only until it is paid. That also
    // applies if the event has become free since.
    if (!communityId) return
    dispatch(EventsFirebase.EventPaymentListener_ForUser({communityId, eventId, userId}))
  }, [communityId, dispatch, eventId, userId])

  useEffect(() => {
    if (!isPublished || !eventId) return undefined
    const markActive = () => void dispatch(ActiveEventChanged(eventId))
    markActive()
    // When the user returns from another event's page, this event becomes the active one again.
    return navigation?.addListener('focus', markActive)
  }, [dispatch, eventId, isPublished, navigation])

  useEffect(() => {
    if (!isPublished || !eventId || !userId) return
    dispatch(
      AttachListenersForOnePrivateChat({queryClient, threadId: eventId, threadType: 'chatEvent'}),
    )
  }, [dispatch, eventId, isPublished, queryClient, userId])

  useEffect(() => {
    if (isPublished) dispatch(EventsFirebase.EventNotesListener_ForUser({eventId, userId}))
  }, [dispatch, eventId, isPublished, userId])

  useEffect(() => {
    if (!communityId) return
    dispatch(CommunitiesFirebase.AttachListener(communityId))
    dispatch(CommunityProfilesFirebase.AttachCommunityProfileListener(communityId, queryClient))
  }, [communityId, dispatch, queryClient])
}
