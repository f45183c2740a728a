import {useQueryClient} from '@tanstack/react-query'
import {
  createContext,
  type ReactNode,
  useCallback,
  useContext,
  useEffect,
  useEffectEvent,
  useState,
} from 'react'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {DetachThreadListeners} from '@/model/chat/content/threadListeners'
import {ACTION_REMOVE_THREAD} from '@/model/chat/threadsActions'
import {callAndVerify} from '@/model/data/calls/lostResponses'
import {IsPositiveRsvp, RsvpStatus} from '@/model/events/eventRecords'
import {AttachListenersForEvent, EventsFirebase} from '@/model/events/EventsFirebase'
import {InvalidateEventQueries} from '@/model/events/queries/invalidateEvents'
import {LogInviteAccepted, LogInviteSuccess} from '@/model/invites/inviteEvents'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {
  getInitialChoice,
  isLockedByPayment,
  isStored,
  type LastChoice,
  type RegistrationChoice,
  type RegistrationFacts,
} from '@/model/registration/registrationRules'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useIsStillOpen} from '@/ui/overlays/layers/sendingOverlay'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import type {RegistrationConditions} from './useRegistrationFacts'

export type RegistrationFlowState = RegistrationChoice &
  RegistrationConditions &
  RegistrationFacts & {invite: PersonalInvite | null}

type Change = Partial<RegistrationChoice>

type RegistrationFlowValue = {
  /** Closes the flow, and shows the reason. */
  closeWithError: (error: unknown) => void
  change: (change: Change | ((previous: RegistrationChoice) => Change)) => void
  /** A payment is running. The user can't leave before it has a result. */
  isPaying: boolean
  /** A request is running that closing the flow doesn't cancel. */
  isSaving: boolean
  /** Call it when a purchase has saved the registration. `updateRsvp` does so itself. */
  markSaved: () => void
  setIsPaying: (isPaying: boolean) => void
  setIsSaving: (isSaving: boolean) => void
  state: RegistrationFlowState
  /**
   * Saves the RSVP; throws if it is rejected. Without `message`, a stored reply to the hosts' question stays.
   */
  updateRsvp: (choice: RegistrationChoice, message?: string) => Promise<void>
}

export const RegistrationFlowContext = createContext<RegistrationFlowValue | null>(null)

export const useRegistrationFlow = () => {
  const flow = useContext(RegistrationFlowContext)
  if (!flow) throw new Error('useRegistrationFlow needs a RegistrationFlowContextProvider')
  return flow
}

/** State of the surrounding modal, which also outlasts closing the flow. */
export type RegistrationModalState = Pick<
  RegistrationFlowValue,
  'closeWithError' | 'isPaying' | 'isSaving' | 'setIsPaying' | 'setIsSaving'
> & {
  ignoresAnswer: boolean
  invite: PersonalInvite | null
  storeChoice: (choice: LastChoice) => void
  lastChoice: LastChoice | null
}

type ProviderProps = RegistrationModalState & {
  children: (flow: RegistrationFlowValue) => ReactNode
  facts: RegistrationConditions & RegistrationFacts
}

/** Holds the user's choice. It is initialized once, and not overwritten by later data. */
export function RegistrationFlowContextProvider({
  children,
  facts,
  closeWithError,
  ignoresAnswer,
  invite,
  isPaying,
  isSaving,
  storeChoice,
  lastChoice,
  setIsPaying,
  setIsSaving,
}: ProviderProps) {
  const dispatchSnackbar = useSnackbarDispatch()
  const [choice, setChoice] = useState(() =>
    getInitialChoice(ignoresAnswer ? {...facts, attendance: null} : facts, lastChoice),
  )
  const [hasUnsavedChanges, setHasUnsavedChanges] = useState(false)
  // A stable function, because the guests' rows are memoized.
  const change = useCallback<RegistrationFlowValue['change']>(update => {
    setHasUnsavedChanges(true)
    setChoice(previous => ({
      ...previous,
      ...(typeof update === 'function' ? update(previous) : update),
    }))
  }, [])
  // Doesn't follow changes from other devices, so that the flow starts with the changed reply next time.
  const [storedReply, setStoredReply] = useState(facts.attendance?.[facts.userId]?.message ?? '')
  const storeOnUnmount = useEffectEvent(() => storeChoice({...choice, storedReply}))
  useEffect(() => () => storeOnUnmount(), [])
  const isStillOpen = useIsStillOpen()
  const save = useSaveRsvp(facts, invite)
  const markSaved = () => setHasUnsavedChanges(false)
  const flow = {
    change,
    closeWithError,
    isPaying,
    isSaving,
    markSaved,
    setIsPaying,
    setIsSaving,
    state: {...facts, ...choice, invite},
    updateRsvp: async (rsvp: RegistrationChoice, message?: string) => {
      // The request of an earlier step, such as signing a waiver, may end after the user has left.
      if (!isStillOpen()) return
      setIsSaving(true)
      // Removes the error of an earlier attempt.
      dispatchSnackbar({type: 'clear'})
      const failure = await save(rsvp, message).then(
        () => null,
        (error: unknown) => error,
      )
      setIsSaving(false)
      if (failure) throw failure
      // The flow may close before the saved reply arrives from the database.
      if (message !== undefined) setStoredReply(message)
      markSaved()
    },
  }
  return (
    <RegistrationFlowContext value={flow}>
      <LeaveGuard
        hasUnsavedChanges={hasUnsavedChanges && !isLockedByPayment(facts)}
        isSaving={isSaving || isPaying}
      />
      {children(flow)}
    </RegistrationFlowContext>
  )
}

const useSaveRsvp = ({event, userId}: RegistrationFacts, invite: PersonalInvite | null) => {
  const client = useQueryClient()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {communityId, eventId = '', schemaVersion = 1} = event
  const isInvited = invite?.eventId === eventId

  const handleSaved = ({
    pendingNewRegistrationTypeId: registrationTypeId,
    pendingNewRsvpState: rsvpStatus,
  }: RegistrationChoice) => {
    if (isInvited) LogInviteSuccess(logger, invite)
    logger.logEvent(AnalyticsEvent.Event_RegistrationFlow_Complete, {
      eventId,
      registrationTypeId,
      rsvpStatus,
    })
    InvalidateEventQueries(client, eventId)
    if (rsvpStatus === RsvpStatus.NOT_GOING && schemaVersion !== 1) {
      DetachThreadListeners(eventId)
      dispatch(ACTION_REMOVE_THREAD({communityId, threadId: eventId}))
    }
    if (!IsPositiveRsvp(rsvpStatus)) return
    void dispatch(IncrementUserInteraction('Events_Rsvp'))
    // The user may only now have access to the list of attendees.
    setTimeout(() => void dispatch(AttachListenersForEvent(eventId)), 1000)
  }

  return async (choice: RegistrationChoice, message?: string) => {
    if (isInvited) LogInviteAccepted(logger, invite)
    const rsvp = {
      eventId,
      guests: choice.pendingGuests,
      inviteId: invite?.inviteId ?? '',
      message,
      registrationTypeId: choice.pendingNewRegistrationTypeId,
      rsvpStatus: choice.pendingNewRsvpState,
      userId,
    }
    await callAndVerify(
      () => EventsFirebase.UpdateRsvp(rsvp, logger),
      async () => {
        const stored = await EventsFirebase.readLatestRsvp({eventId, userId})
        return isStored(choice, stored ?? null, message)
      },
    )
    try {
      handleSaved(choice)
    } catch (error) {
      // The RSVP has been saved, so this isn't shown as an error.
      logger.logError(error, 'after saving an RSVP', {eventId})
    }
  }
}
