import {type RefObject, useEffect, useEffectEvent, useState} from 'react'
import type {HostInstance} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {acceptInvite, callableForJoinAction} from '@/model/groups/join/joinCalls'
import {JoinAction} from '@/model/groups/join/joinRules'
import {InvitesFirebase} from '@/model/invites/InvitesFirebase'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {TestId} from '@/ui/testIds/TestId'
import {useMarkJoinPending} from './pendingJoins'
import {useDeferredAction} from './useDeferredAction'
import {navigationDelay, useJoinAction} from './useJoinAction'
import {BannedError, needsApproval, useJoinErrors} from './useJoinErrors'
import type {JoinInputs, JoinSituation} from './useJoinSituation'

export type JoinButtonState =
  | 'ACCEPTING_INVITE'
  | 'BUSY'
  | 'DECLINING_INVITE'
  | 'IDLE'
  | 'LOGIN_SUCCESS'
  | 'START_MEMBERSHIP_PRESSED'

type Prompt = 'createAccount' | 'nameRequired' | 'requestFlow'

/** How long a pending action waits for the data that it depends on, in milliseconds. */
const dataTimeout = 15_000
/** How long a newly saved name may take to arrive from the database, in milliseconds. */
const nameTimeout = 3000

/** State of the join buttons: the running action, the prompt that is open, and the press handlers. */
export const useJoinButton = (
  situation: JoinSituation,
  inputs: JoinInputs,
  {
    buttons,
    onInviteNeedsApproval,
  }: {
    buttons: RefObject<HostInstance | null>
    /** Called when the invite doesn't let the user join without approval. */
    onInviteNeedsApproval: () => void
  },
) => {
  const {action, communityId, fullName, hasLoadedUserData, onStartMembership, retry, userId} =
    situation
  const {invite} = inputs
  const logger = useLoggingService()
  const continueWhenFocused = useContinueWhenFocused()
  const navigation = useZorviNavigation()
  const openRecordLink = useOpenRecordLink()
  const runAction = useJoinAction(situation, inputs)
  const {clearError, showError} = useJoinErrors(buttons)
  const [state, setState] = useState<JoinButtonState>('IDLE')
  const [prompt, setPrompt] = useState<Prompt | null>(null)
  const [isRequestPending, setIsRequestPending] = useState(false)
  useMarkJoinPending(isRequestPending || state === 'BUSY')
  const inviteId = invite?.inviteId ?? ''
  const {canDecline} = situation
  /** After an invite is accepted or declined, its controls stay until the next page opens. */
  const [lockedControls, setLockedControls] =
    useState<Pick<JoinSituation, 'action' | 'canDecline'>>()

  const stopWithPrompt = (nextPrompt: Prompt) => {
    setState('IDLE')
    setPrompt(nextPrompt)
    return false
  }
  const ensureAccount = () => {
    if (!userId) return stopWithPrompt('createAccount')
    return fullName ? true : stopWithPrompt('nameRequired')
  }

  const [failedAction, setFailedAction] = useState<JoinAction>()
  const hasRequested = failedAction === JoinAction.REQUEST_TO_JOIN && situation.hasPendingRequest
  const isErrorOutdated = failedAction !== undefined && (failedAction !== action || hasRequested)
  const dismissError = useEffectEvent(() => clearError())
  useEffect(() => {
    // The user was let in, or their request has arrived, although the response was lost.
    if (isErrorOutdated) dismissError()
  }, [isErrorOutdated])

  const run = async () => {
    clearError()
    setFailedAction(undefined)
    const isInvite = action === JoinAction.ACCEPT_INVITE
    setState(isInvite ? 'ACCEPTING_INVITE' : 'BUSY')
    if (isInvite) setLockedControls({action, canDecline})
    try {
      await runAction()
      // The invite's buttons stay disabled until the group opens.
      if (isInvite) return
    } catch (error) {
      // The page then offers a request to join.
      if (isInvite && needsApproval(error)) onInviteNeedsApproval()
      else {
        showError(TestId.Discovery_JoinError, error)
        setFailedAction(action)
      }
    }
    setLockedControls(undefined)
    setState('IDLE')
  }

  const isPending = state === 'LOGIN_SUCCESS' || isRequestPending
  const loadAgain = useEffectEvent(() => retry?.())
  useEffect(() => {
    if (isPending) loadAgain()
  }, [isPending])

  // Waits for the data to load before acting: after signing in, the user may turn out to be a member, or to
  // need approval. A newly saved name arrives a little later.
  useDeferredAction({
    onTimeout: () => {
      setIsRequestPending(false)
      if (hasLoadedUserData) stopWithPrompt('nameRequired')
      else {
        setState('IDLE')
        showError(TestId.Discovery_JoinError)
      }
    },
    isPending,
    isReady: hasLoadedUserData && (!isRequestPending || fullName !== ''),
    timeout: hasLoadedUserData ? nameTimeout : dataTimeout,
    run: () => {
      setIsRequestPending(false)
      void run()
    },
  })

  const start = () => {
    if (!ensureAccount()) return
    if (retry) {
      clearError()
      // Loads the data again before acting.
      setState('LOGIN_SUCCESS')
    } else void run()
  }

  const neededFunction = callableForJoinAction(action, inviteId)
  useEffect(() => {
    if (neededFunction) void WarmUpFunction(neededFunction, logger)
  }, [logger, neededFunction])

  return {
    lockedControls,
    dismissPrompt: (dismissed: Prompt) =>
      // The request flow calls onDismiss twice, and by then another prompt may be open.
      setPrompt(shown => (shown === dismissed ? null : shown)),
    prompt,
    state,

    onAccept: start,
    onDecline: async () => {
      clearError()
      setState('DECLINING_INVITE')
      setLockedControls({action, canDecline})
      try {
        await InvitesFirebase.DeclinePersonalInvite(userId, inviteId)
        const leave = () => {
          // Another invitation may have been opened meanwhile.
          if (!buttons.current) return
          if (!openRecordLink(invite?.deeplink ?? '')) navigation.goToDeepLink(ZorviLinks.Home())
        }
        setTimeout(() => continueWhenFocused(leave), navigationDelay)
      } catch (error) {
        logger.logError(error, 'declining invite', {inviteId})
        showError()
        setLockedControls(undefined)
        setState('IDLE')
      }
    },
    onGoToGroup: () => {
      navigation.goToDeepLink(ZorviLinks.Topics(communityId))
      setTimeout(
        () => logger.logEvent(AnalyticsEvent.COMMUNITY_SWITCHED, {context: 'groupPage'}),
        navigationDelay,
      )
    },
    onJoinNow: () => {
      logger.logEvent(AnalyticsEvent.COMMUNITY_JOIN_NOW, {communityId})
      start()
    },
    onRequest: () => {
      logger.logEvent(AnalyticsEvent.COMMUNITY_JOIN_REQUEST, {communityId})
      setPrompt('requestFlow')
    },
    onRequestReady: () => {
      logger.logEvent(AnalyticsEvent.COMMUNITY_JOIN_REQUEST, {communityId})
      setIsRequestPending(true)
    },
    onSignedIn: () => {
      setPrompt(null)
      setTimeout(() => setState('LOGIN_SUCCESS'), 50)
    },
    onStart: async () => {
      if (!ensureAccount()) return
      clearError()
      setState('START_MEMBERSHIP_PRESSED')
      try {
        if (situation.isBanned) throw new BannedError()
        if (inviteId) await acceptInvite(inviteId, logger)
        onStartMembership('groupPage')
      } catch (error) {
        showError(undefined, error)
      }
      setState('IDLE')
    },
  }
}
