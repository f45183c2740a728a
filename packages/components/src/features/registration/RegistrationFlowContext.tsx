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
  isStored,
  type RegistrationChoice,
  type RegistrationFacts,
} from '@/model/registration/registrationRules'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import type {RegistrationConditions} from './useRegistrationFacts'

export type RegistrationFlowState = RegistrationChoice &
  RegistrationConditions &
  RegistrationFacts & {invite: PersonalInvite | null}

type Change = Partial<RegistrationChoice>

type RegistrationFlowValue = {
  /** Closes the flow, and tells why it can't go on. */
  giveUp: (error: unknown) => void
  change: (change: Change | ((held: RegistrationChoice) => Change)) => void
  /** Money is on its way: nobody leaves before they know what became of it. */
  isPaying: boolean
  /** Something is under way that closing the flow would not stop. */
  isSaving: boolean
  setIsPaying: (isPaying: boolean) => void
  setIsSaving: (isSaving: boolean) => void
  state: RegistrationFlowState
  /**
   * Stores an answer; fails when it is refused. Words go along only from where the hosts' question is read:
   * without any, those that are stored stay.
   */
  updateRsvp: (choice: RegistrationChoice, message?: string) => Promise<void>
}

export const RegistrationFlowContext = createContext<RegistrationFlowValue | null>(null)

export const useRegistrationFlow = () => {
  const flow = useContext(RegistrationFlowContext)
  if (!flow) throw new Error('A step of the registration stands outside its flow')
  return flow
}

/** What the window around the flow keeps for it, also from one opening to the next. */
export type RegistrationModalState = Pick<
  RegistrationFlowValue,
  'giveUp' | 'isPaying' | 'isSaving' | 'setIsPaying' | 'setIsSaving'
> & {
  invite: PersonalInvite | null
  keepChoice: (choice: RegistrationChoice) => void
  lastChoice: RegistrationChoice | null
}

type ProviderProps = RegistrationModalState & {
  children: (flow: RegistrationFlowValue) => ReactNode
  facts: RegistrationConditions & RegistrationFacts
}

/** The answer as it is being made. It is filled in once: what is typed then is the person's own. */
export function RegistrationFlowContextProvider({
  children,
  facts,
  giveUp,
  invite,
  isPaying,
  isSaving,
  keepChoice,
  lastChoice,
  setIsPaying,
  setIsSaving,
}: ProviderProps) {
  const dispatchSnackbar = useSnackbarDispatch()
  const [choice, setChoice] = useState(() => getInitialChoice(facts, lastChoice))
  // Rows of guests are drawn anew only for another function.
  const change = useCallback<RegistrationFlowValue['change']>(
    update =>
      setChoice(held => ({...held, ...(typeof update === 'function' ? update(held) : update)})),
    [],
  )
  const keep = useEffectEvent(() => keepChoice(choice))
  useEffect(() => () => keep(), [])
  const save = useSaveAnswer(facts, invite)
  const flow = {
    change,
    giveUp,
    isPaying,
    isSaving,
    setIsPaying,
    setIsSaving,
    state: {...facts, ...choice, invite},
    updateRsvp: async (answer: RegistrationChoice, message?: string) => {
      setIsSaving(true)
      // What went wrong before says nothing about this answer.
      dispatchSnackbar({type: 'clear'})
      const failure = await save(answer, message).then(
        () => null,
        (error: unknown) => error,
      )
      setIsSaving(false)
      if (failure) throw failure
    },
  }
  return <RegistrationFlowContext value={flow}>{children(flow)}</RegistrationFlowContext>
}

const useSaveAnswer = ({event, userId}: RegistrationFacts, invite: PersonalInvite | null) => {
  const client = useQueryClient()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {communityId, eventId = '', schemaVersion = 1} = event
  const isInvited = invite?.eventId === eventId

  const followUp = ({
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
    // Whoever was let in by this answer can see only now who else comes.
    setTimeout(() => void dispatch(AttachListenersForEvent(eventId)), 1000)
  }

  return async (choice: RegistrationChoice, message?: string) => {
    if (isInvited) LogInviteAccepted(logger, invite)
    const answer = {
      eventId,
      guests: choice.pendingGuests,
      inviteId: invite?.inviteId ?? '',
      message,
      registrationTypeId: choice.pendingNewRegistrationTypeId,
      rsvpStatus: choice.pendingNewRsvpState,
      userId,
    }
    await callAndVerify(
      () => EventsFirebase.UpdateRsvp(answer, logger),
      async () => {
        const stored = await EventsFirebase.readLatestRsvp({eventId, userId})
        return isStored(choice, stored ?? null, message)
      },
    )
    try {
      followUp(choice)
    } catch (error) {
      // The answer stands, whatever tidying up comes to.
      logger.logError(error, 'after saving an RSVP', {eventId})
    }
  }
}
