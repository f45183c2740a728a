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
import {useJoinUnderWayMark} from './joinsUnderWay'
import {useDueAction} from './useDueAction'
import {navigationDelay, useJoinAction} from './useJoinAction'
import {needsApproval, ShutOutError, useJoinErrors} from './useJoinErrors'
import type {JoinInputs, Situation} from './useJoinSituation'

export type JoinButtonState =
  | 'ACCEPTING_INVITE'
  | 'BUSY'
  | 'DECLINING_INVITE'
  | 'IDLE'
  | 'LOGIN_SUCCESS'
  | 'START_MEMBERSHIP_PRESSED'

type Prompt = 'createAccount' | 'nameRequired' | 'requestFlow'

/** How long an action that is due waits for what decides it. */
const patience = 15_000
/** How long a name that was just saved may take to arrive. */
const namePatience = 3000

/** What the button is doing, what it asks of the person first, and what its presses do. */
export const useJoinButton = (
  situation: Situation,
  inputs: JoinInputs,
  {
    block: buttons,
    onSpentInvite,
  }: {
    block: RefObject<HostInstance | null>
    /** The group lets nobody in by it without asking. */
    onSpentInvite: () => void
  },
) => {
  const {action, communityId, fullName, isKnown, onStartMembership, userId} = situation
  const {invite} = inputs
  const logger = useLoggingService()
  const leadOn = useContinueWhenFocused()
  const navigation = useZorviNavigation()
  const openRecordLink = useOpenRecordLink()
  const runAction = useJoinAction(situation, inputs)
  const {clearError, showError} = useJoinErrors(buttons)
  const [state, setState] = useState<JoinButtonState>('IDLE')
  const [prompt, setPrompt] = useState<Prompt | null>(null)
  const [isRequestDue, setIsRequestDue] = useState(false)
  useJoinUnderWayMark(isRequestDue || state === 'BUSY')
  const inviteId = invite?.inviteId ?? ''
  const {canDecline} = situation
  /** An answer changes what the page offers; what was pressed stands there until the next page opens. */
  const [answered, setAnswered] = useState<Pick<Situation, 'action' | 'canDecline'>>()

  const stopFor = (reason: Prompt) => {
    setState('IDLE')
    setPrompt(reason)
    return false
  }
  const mayGoOn = () => {
    if (!userId) return stopFor('createAccount')
    return fullName ? true : stopFor('nameRequired')
  }

  const [failedAction, setFailedAction] = useState<JoinAction>()
  const isFailureOver = failedAction !== undefined && failedAction !== action
  const forgetFailure = useEffectEvent(() => clearError())
  useEffect(() => {
    // An answer got lost, but the person was let in.
    if (isFailureOver) forgetFailure()
  }, [isFailureOver])

  const run = async () => {
    clearError()
    setFailedAction(undefined)
    const isInvite = action === JoinAction.ACCEPT_INVITE
    setState(isInvite ? 'ACCEPTING_INVITE' : 'BUSY')
    if (isInvite) setAnswered({action, canDecline})
    try {
      await runAction()
      // The button of an invite rests until the group opens.
      if (isInvite) return
    } catch (error) {
      // The page offers to ask instead.
      if (isInvite && needsApproval(error)) onSpentInvite()
      else {
        showError(TestId.Discovery_JoinError, error)
        setFailedAction(action)
      }
    }
    setAnswered(undefined)
    setState('IDLE')
  }

  // Whoever has just signed in may turn out to be a member, or to be let in by request only; and a
  // name that was just saved reaches the device a little later.
  useDueAction({
    giveUp: () => {
      setIsRequestDue(false)
      if (isKnown) stopFor('nameRequired')
      else {
        setState('IDLE')
        showError(TestId.Discovery_JoinError)
      }
    },
    isDue: state === 'LOGIN_SUCCESS' || isRequestDue,
    isReady: isKnown && (!isRequestDue || fullName !== ''),
    patience: isKnown ? namePatience : patience,
    run: () => {
      setIsRequestDue(false)
      void run()
    },
  })

  const neededFunction = callableForJoinAction(action, inviteId)
  useEffect(() => {
    if (neededFunction) void WarmUpFunction(neededFunction, logger)
  }, [logger, neededFunction])

  return {
    answered,
    dismissPrompt: (dismissed: Prompt) =>
      // The request flow reports its end twice; by then another question may have taken its place.
      setPrompt(shown => (shown === dismissed ? null : shown)),
    prompt,
    state,

    onAccept: () => {
      if (mayGoOn()) void run()
    },
    onDecline: async () => {
      clearError()
      setState('DECLINING_INVITE')
      setAnswered({action, canDecline})
      try {
        await InvitesFirebase.DeclinePersonalInvite(userId, inviteId)
        const leave = () => {
          // Another invitation may have been opened meanwhile.
          if (!buttons.current) return
          if (!openRecordLink(invite?.deeplink ?? '')) navigation.goToDeepLink(ZorviLinks.Home())
        }
        setTimeout(() => leadOn(leave), navigationDelay)
      } catch (error) {
        logger.logError(error, 'declining invite', {inviteId})
        showError()
        setAnswered(undefined)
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
      if (mayGoOn()) void run()
    },
    onRequest: () => {
      logger.logEvent(AnalyticsEvent.COMMUNITY_JOIN_REQUEST, {communityId})
      setPrompt('requestFlow')
    },
    onRequestReady: () => {
      logger.logEvent(AnalyticsEvent.COMMUNITY_JOIN_REQUEST, {communityId})
      setIsRequestDue(true)
    },
    onSignedIn: () => {
      setPrompt(null)
      setTimeout(() => setState('LOGIN_SUCCESS'), 50)
    },
    onStart: async () => {
      if (!mayGoOn()) return
      clearError()
      setState('START_MEMBERSHIP_PRESSED')
      try {
        if (situation.isBanned) throw new ShutOutError()
        if (inviteId) await acceptInvite(inviteId, logger)
        onStartMembership('groupPage')
      } catch (error) {
        showError(undefined, error)
      }
      setState('IDLE')
    },
  }
}
