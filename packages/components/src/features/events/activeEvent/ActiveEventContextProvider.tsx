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
import {IsPaidEvent} from '@/model/events/rules/eventPrices'
import {IsPersonalEvent} from '@/model/events/rules/eventRights'
import {CommunitiesFirebase} from '@/model/groups/CommunitiesFirebase'
import {CommunityProfilesFirebase} from '@/model/groups/profile/CommunityProfilesFirebase'
import {useCommunityStateQuery} from '@/model/groups/useCommunityStateQuery'
import {selectStripeEventPayments} from '@/model/payments/stripeSelectors'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {OverlayContexts} from '@/ui/overlays/layers/overlayContexts'
import {findEventPrices} from './findEventPrices'

type ProviderProps = {
  children: ReactNode
  /** Stands in while nothing is loaded, for the gallery of controls. */
  eventForTest?: EventRecord
  eventId: string
  isForOutsiders?: boolean
}

const noTypes: ListedRegistrationType[] = []

/** Nobody tells the lists that a personal event was deleted, except who finds it gone. */
const useListsWithout = (isGone: boolean) => {
  const queryClient = useQueryClient()
  useEffect(() => {
    if (isGone) InvalidateEventLists(queryClient)
  }, [isGone, queryClient])
}

/** Tells all inside about one event. Another event begins anew, with nothing open or chosen. */
export function ActiveEventContextProvider(props: ProviderProps) {
  return <ProviderOfOneEvent key={props.eventId} {...props} />
}

function ProviderOfOneEvent({
  children,
  eventForTest,
  eventId,
  isForOutsiders = false,
}: ProviderProps) {
  const carryOthers = useContext(OverlayContexts)
  const [screen, setScreen] = useState(closedScreenState)
  const {data, error} = useEventQuery(eventId)
  const {data: types} = useEventRegistrationTypesQuery(eventId)
  const attendance = useAttendanceWithNotes(eventId)
  // A host may delete the event while others look at it.
  const isGone = isEventGone(error)
  useListsWithout(isGone)
  const event = isGone ? null : (data?.event ?? eventForTest ?? null)
  const isDraft = event?.isDraft ?? false
  useFreshTypes(eventId, attendance)
  const registrationTypes = types?.registrationTypes ?? noTypes
  useListenersOfEvent(eventId, event)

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
      registrationTypes,
    }),
    event,
    eventAttendance: attendance,
    eventAttendanceMetadata: data?.eventAttendance ?? null,
    eventId: event?.eventId || eventId,
    isDraft,
    isForOutsiders,
    isStandalone: IsPersonalEvent(event),
    registrationTypes,
  }
  const value = [
    state,
    (change: Partial<typeof screen>) => setScreen(current => ({...current, ...change})),
  ] as const
  const carry = (content: ReactNode) =>
    carryOthers(<ActiveEventContext value={value}>{content}</ActiveEventContext>)
  return (
    <ActiveEventContext value={value}>
      <OverlayContexts value={carry}>{children}</OverlayContexts>
    </ActiveEventContext>
  )
}

const countPlaces = (attendance: EventAttendance) =>
  Object.values(attendance)
    .filter(({going}) => going === RsvpStatus.GOING)
    .reduce((sum, {guests = {}}) => sum + 1 + Object.keys(guests).length, 0)

/** What can be chosen follows from who has a place: a freed one is offered at once. */
const useFreshTypes = (eventId: string, attendance: EventAttendance | null) => {
  const queryClient = useQueryClient()
  const taken = attendance && countPlaces(attendance)
  const known = useRef(taken)
  useEffect(() => {
    const before = known.current
    known.current = taken
    if (before === null || before === taken) return
    void queryClient.invalidateQueries({queryKey: EventRegistrationTypesQueryKey(eventId)})
  }, [eventId, queryClient, taken])
}

/** A note stands in the answer of whoever wrote it, for those who may read it. */
const useAttendanceWithNotes = (eventId: string) => {
  const attendance = useEventAttendance(eventId)
  const notes = useSelector((state: EventsRootState) => selectEventNotes(state, eventId))
  return useMemo(() => {
    if (!attendance) return null
    const noted = Object.entries(notes).flatMap(([userId, note]) =>
      note && attendance[userId] ? [[userId, {...attendance[userId], note}] as const] : [],
    )
    return {...attendance, ...Object.fromEntries(noted)}
  }, [attendance, notes])
}

/** What has to be followed while an event is open; a draft has neither a chat nor guests. */
const useListenersOfEvent = (eventId: string, event: EventRecord | null) => {
  const dispatch = useAppDispatch()
  const queryClient = useQueryClient()
  const navigation = useContext(NavigationContext)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const userId = useSelector(selectActiveUserId)
  const isKnown = event !== null
  const isPublished = isKnown && !event.isDraft
  const isPaid = IsPaidEvent(event)
  const communityId = event?.communityId

  useEffect(() => {
    // Whoever leaves a group meanwhile may still look at an event that it holds with another.
    if (isKnown) dispatch(EventsFirebase.AttachEventListener(eventId, queryClient))
  }, [communityIds, dispatch, eventId, isKnown, queryClient])

  useEffect(() => {
    // Who has paid can't cancel any more, wherever they look at the event.
    if (!isPaid || !communityId) return
    dispatch(EventsFirebase.EventPaymentListener_ForUser({communityId, eventId, userId}))
  }, [communityId, dispatch, eventId, isPaid, userId])

  useEffect(() => {
    if (!isPublished || !eventId) return undefined
    const markActive = () => void dispatch(ActiveEventChanged(eventId))
    markActive()
    // Whoever comes back from another event looks at this one again.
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
