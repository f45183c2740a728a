import {useContext, useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {usePrivateInfo} from '@/features/account/privateInfo/usePrivateInfo'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserCommunityIds,
  selectActiveUserLastName,
  selectActiveUserProfilePhotoUri,
} from '@/model/auth/settings/userSettingsSelectors'
import {useZorviAdmin} from '@/model/auth/settings/useZorviAdmin'
import {selectHasZorviMobileApp} from '@/model/auth/userDevicesSelectors'
import {
  makeUnsignedWaiversSelector,
  type WaiversRootState,
} from '@/model/content/waivers/waiverSelectors'
import {WaiversFirebase} from '@/model/content/waivers/WaiversFirebase'
import {RsvpStatus} from '@/model/events/eventRecords'
import {EventsFirebase} from '@/model/events/EventsFirebase'
import {type EventsRootState, selectAttendanceStatus} from '@/model/events/eventsSelectors'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {useEventRegistrationTypesQuery} from '@/model/events/queries/useEventRegistrationTypesQuery'
import {CommunityIds} from '@/model/events/rules/eventRights'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {canOfferApp} from '@/model/invites/canOfferApp'
import {selectStripeEventPayments} from '@/model/payments/stripeSelectors'
import type {RegistrationFacts} from '@/model/registration/registrationRules'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'

/** Which conditional steps the user has to go through. */
export type RegistrationConditions = {
  requiresPrivateInfo: boolean
  requiresWaiver: boolean
  showDownloadApp: boolean
  showProfileStep: boolean
}

/** Undefined until the group's waiver has loaded. */
const useUnsignedWaivers = () => {
  const dispatch = useAppDispatch()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const [selectUnsigned] = useState(makeUnsignedWaiversSelector)
  useEffect(() => {
    dispatch(WaiversFirebase.GroupESignDocumentListener(communityId))
  }, [communityId, dispatch])
  return useSelector((state: WaiversRootState) =>
    selectUnsigned(state, {acceptsCachedData: false, profile: communityProfile}),
  )
}

/** The data that decides which steps are shown; null until it has loaded. */
export const useRegistrationFacts = (): (RegistrationConditions & RegistrationFacts) | null => {
  const dispatch = useAppDispatch()
  const [{event, eventAttendance, eventDiscountPercent, eventId, fullTypes, registrationTypes}] =
    useContext(ActiveEventContext)
  const {communityProfile} = useContext(CommunityContext)
  const userId = useSelector(selectActiveUserId)
  const communityIds = useSelector(selectActiveUserCommunityIds)
  const {data: types} = useEventRegistrationTypesQuery(eventId)
  const attendanceStatus = useSelector((state: EventsRootState) =>
    selectAttendanceStatus(state, eventId),
  )
  const eventPayment = useSelector(selectStripeEventPayments)[eventId]?.[userId]
  const communityId = event?.communityId ?? ''
  useEffect(() => {
    dispatch(EventsFirebase.EventPaymentListener_ForUser({communityId, eventId, userId}))
  }, [communityId, dispatch, eventId, userId])

  const {matchXs} = useContentDimensions()
  const {isLoading, userHasCompletedPrivateInfo} = usePrivateInfo()
  const hasApp = useSelector(selectHasZorviMobileApp)
  const [isStaff] = useZorviAdmin()
  const lastName = useSelector(selectActiveUserLastName)
  const photoUri = useSelector(selectActiveUserProfilePhotoUri)
  const unsigned = useUnsignedWaivers()

  // Members of a co-hosting group, and registered users who have left the event's group, don't join it. Its
  // leaders couldn't see their answers.
  const staysOutside =
    !communityIds.includes(communityId) &&
    (eventAttendance?.[userId]?.going === RsvpStatus.GOING ||
      CommunityIds(event).some(id => communityIds.includes(id)))
  const isGroupKnown = !communityId || (communityProfile && eventPayment && unsigned)
  if (!event || !userId || !attendanceStatus || isLoading || !isGroupKnown) return null
  return {
    attendance: attendanceStatus === 'loaded' ? (eventAttendance ?? {}) : null,
    event,
    eventDiscountPercent,
    eventPayment,
    fullTypes,
    queue: types?.queue,
    registrationTypes,
    requiresPrivateInfo:
      !!communityId &&
      !userHasCompletedPrivateInfo &&
      !staysOutside &&
      event.requiresCommunitySignUp !== false,
    requiresWaiver: !!communityId && !isStaff && (unsigned?.length ?? 0) > 0,
    showDownloadApp: canOfferApp && !hasApp && matchXs,
    showProfileStep: !lastName || !photoUri,
    userId,
  }
}
