import {useQueryClient} from '@tanstack/react-query'
import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {type ReactNode, useContext, useEffect, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {LoginAndRegistrationForm} from '@/features/auth/login/LoginAndRegistrationForm'
import {WaiverContextProvider} from '@/features/content/waivers/WaiverContext'
import {CommunityContextProvider} from '@/features/groups/CommunityContextProvider'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {FirebaseFunctionsErrorWasHandled} from '@/model/data/calls/FirebaseFunctionsError'
import {RsvpStatus} from '@/model/events/eventRecords'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {InvalidateEventLists, InvalidateEventQueries} from '@/model/events/queries/invalidateEvents'
import {
  EventRegistrationTypesQueryKey,
  useEventRegistrationTypesQuery,
} from '@/model/events/queries/useEventRegistrationTypesQuery'
import {HasEventEnded} from '@/model/events/rules/eventTimes'
import {CommunityContext} from '@/model/groups/CommunityContext'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {
  getRefusalTextKey,
  type LastChoice,
  RegistrationFlowSteps,
} from '@/model/registration/registrationRules'
import {useTranslation} from '@/translations/useTranslation'
import {FlowTopNav} from '@/ui/flow/FlowTopNav'
import {GandroContainer} from '@/ui/flow/GandroContainer'
import {GandroStep} from '@/ui/flow/GandroStep'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {StyleConstants} from '@/ui/look/styleConstants'
import {MarkSending, useDismissOverlay} from '@/ui/overlays/layers/sendingOverlay'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AddToCalendarStep} from './AddToCalendarStep'
import {GuestsStep} from './GuestsStep'
import {DownloadAppStep, PrivateInfoStep, ProfileStep, WaiverStep} from './memberSteps'
import {PaymentsStep} from './PaymentsStep'
import {QuestionStep} from './QuestionStep'
import {
  RegistrationFlowContextProvider,
  type RegistrationModalState,
} from './RegistrationFlowContext'
import {RegistrationStep} from './RegistrationStep'
import {useRegistrationFacts} from './useRegistrationFacts'

type RegistrationFlowProps = {
  eventId: string
  /** Starts without the stored answer, such as "Not going". */
  ignoresAnswer?: boolean
  /** The invite that the user has opened. */
  invite?: PersonalInvite | null
  /** May be called more than once when the flow closes. */
  onDismiss: () => void
  visible: boolean
}

type OpenFlowProps = RegistrationModalState & {onDismiss: () => void}

const context = 'eventRegistrationFlow'

/** The registration for the event in ActiveEventContext. Loads nothing while it is closed. */
export function RegistrationFlow({
  eventId,
  ignoresAnswer = false,
  invite,
  onDismiss,
  visible,
}: RegistrationFlowProps) {
  const client = useQueryClient()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const [{event}] = useContext(ActiveEventContext)
  const {t} = useTranslation()
  const [isPaying, setIsPaying] = useState(false)
  const [isSaving, setIsSaving] = useState(false)
  const [lastChoice, storeChoice] = useState<LastChoice | null>(null)
  useEffect(() => {
    if (visible) logger.logEvent(AnalyticsEvent.Event_RegistrationFlow_Start)
  }, [logger, visible])

  const closeWithError = (error: unknown) => {
    logger.logError(error, 'events-updateOneRsvp error', {eventId})
    onDismiss()
    if (FirebaseFunctionsErrorWasHandled(error)) return
    // A host may have changed or canceled the event.
    InvalidateEventQueries(client, eventId)
    const reason = getRefusalTextKey(error)
    showSnackbar({
      Icon: CircleAlert,
      header: reason ? undefined : t('shared:genericErrorShort'),
      testID: TestId.Event_Rsvp_Error,
      text: t(reason ?? 'shared:contactToSupport'),
      variant: 'danger',
    })
  }
  return (
    <NativeModal
      dismissable={!isPaying}
      onDismiss={onDismiss}
      presentationStyle="fullScreen"
      visible={visible}
    >
      <MarkSending isSending={isSaving} />
      <CommunityContextProvider communityId={event?.communityId ?? ''}>
        <InternalRegistrationFlow
          closeWithError={closeWithError}
          ignoresAnswer={ignoresAnswer}
          invite={invite?.eventId === eventId ? invite : null}
          isPaying={isPaying}
          isSaving={isSaving}
          storeChoice={storeChoice}
          lastChoice={lastChoice}
          onDismiss={onDismiss}
          setIsPaying={setIsPaying}
          setIsSaving={setIsSaving}
        />
      </CommunityContextProvider>
    </NativeModal>
  )
}

export function InternalRegistrationFlow(props: OpenFlowProps) {
  const [{event}] = useContext(ActiveEventContext)
  const userId = useSelector(selectActiveUserId)
  // Not derived from `userId`, which is set before signing in is complete.
  const [isLoggedIn, setIsLoggedIn] = useState(userId !== '')
  if (isLoggedIn) return <LoadedFlow {...props} />
  return (
    <Panel onDismiss={props.onDismiss}>
      <LoginAndRegistrationForm
        alignCenter={false}
        context={event?.communityId ? context : 'standaloneEventRegistrationFlow'}
        event={event ?? undefined}
        mode="registration"
        onComplete={() => setIsLoggedIn(true)}
      />
    </Panel>
  )
}

/** Frames content outside the steps, with a close button. */
function Panel({children, onDismiss}: {children: ReactNode; onDismiss: () => void}) {
  const [{event}] = useContext(ActiveEventContext)
  return (
    <View style={styles.panel}>
      <FlowTopNav
        backButton={false}
        entityImageUrl={event?.image}
        entityName={event?.name}
        onDismiss={onDismiss}
      />
      {children}
    </View>
  )
}

/** After loading for this many ms, the flow offers a retry. */
const retryDelay = 8000

function LoadingWithRetry() {
  const client = useQueryClient()
  const [{eventId}] = useContext(ActiveEventContext)
  const [isLate, setIsLate] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsLate(true), retryDelay)
    return () => clearTimeout(timer)
  }, [isLate])
  if (!isLate) return <LoadingScreen />
  return (
    <RetryNote
      onRetry={() => {
        InvalidateEventQueries(client, eventId)
        setIsLate(false)
      }}
    />
  )
}

function LoadedFlow(props: OpenFlowProps) {
  const {closeWithError, onDismiss} = props
  const leave = useDismissOverlay()
  const client = useQueryClient()
  const [{event, eventId}] = useContext(ActiveEventContext)
  const {communityProfile} = useContext(CommunityContext)
  const {data: types} = useEventRegistrationTypesQuery(eventId)
  const {t} = useTranslation()
  useEffect(() => {
    // Places may have been taken or freed since the page was opened.
    void client.invalidateQueries({queryKey: EventRegistrationTypesQueryKey(eventId)})
  }, [client, eventId])
  const current = useRegistrationFacts()
  // Keeps the steps mounted while data reloads.
  const [initialFacts, setInitialFacts] = useState(current)
  if (!initialFacts && current && types) setInitialFacts(current)
  const facts = initialFacts && (current ?? initialFacts)

  if (types?.isShutOut || types?.registrationTypes?.length === 0) {
    return (
      <Panel onDismiss={onDismiss}>
        <ZorviTypography align="center" style={styles.note}>
          {t(types.isShutOut ? 'events:registrationNotForYou' : 'events:registrationIsClosed')}
        </ZorviTypography>
      </Panel>
    )
  }
  if (!facts || !types) {
    return (
      <Panel onDismiss={onDismiss}>
        <LoadingWithRetry />
      </Panel>
    )
  }
  return (
    <RegistrationFlowContextProvider {...props} facts={facts}>
      {({state, updateRsvp}) => (
        <WaiverContextProvider communityProfile={communityProfile}>
          <GandroContainer
            beforeFirstStep={
              <Panel onDismiss={leave}>
                <LoadingScreen />
              </Panel>
            }
            context={context}
            contextData={{...state, updateRsvp}}
            onComplete={() => {
              const isOver = state.pendingNewRsvpState === RsvpStatus.GOING && HasEventEnded(event)
              if (!isOver) InvalidateEventLists(client, event?.communityId)
            }}
            onDismiss={onDismiss}
            onError={closeWithError}
          >
            <GandroStep
              component={RegistrationStep}
              screenName={RegistrationFlowSteps.REGISTRATION}
            />
            <GandroStep
              component={PrivateInfoStep}
              screenName={RegistrationFlowSteps.PRIVATE_INFO}
            />
            <GandroStep component={WaiverStep} screenName={RegistrationFlowSteps.WAIVER} />
            <GandroStep component={GuestsStep} screenName={RegistrationFlowSteps.GUESTS} />
            <GandroStep component={PaymentsStep} screenName={RegistrationFlowSteps.PAYMENT} />
            <GandroStep component={QuestionStep} screenName={RegistrationFlowSteps.QUESTION} />
            <GandroStep component={ProfileStep} screenName={RegistrationFlowSteps.PROFILE} />
            <GandroStep
              component={DownloadAppStep}
              screenName={RegistrationFlowSteps.DOWNLOAD_APP}
            />
            <GandroStep
              component={AddToCalendarStep}
              screenName={RegistrationFlowSteps.ADD_TO_CALENDAR}
            />
          </GandroContainer>
        </WaiverContextProvider>
      )}
    </RegistrationFlowContextProvider>
  )
}

const styles = StyleSheet.create({
  note: {padding: StyleConstants.SPACING * 2},
  // The same width as the steps.
  panel: {alignSelf: 'center', flex: 1, maxWidth: 500, width: '100%'},
})
