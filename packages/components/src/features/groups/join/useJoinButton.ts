import {type RefObject, useEffect, useEffectEvent, useState} from 'react'
import type {HostInstance} from 'react-native'
import {TestId} from '../../../ui/testIds/TestId'
import {AnalyticsEvent} from '../../analytics/AnalyticsEvent'
import {useLoggingService} from '../../analytics/LoggingContext'
import {WarmUpFunction} from '../../data/WarmUpFunction'
import {MembersFirebase} from '../../members/MembersFirebase'
import {useOpenRecordLink} from '../../navigation/useOpenRecordLink'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'
import {ZorviLinks} from '../../navigation/ZorviLinks'
import {LogInviteAccepted, LogInviteSuccess} from '../../invites/inviteEvents'
import {InvitesFirebase} from '../../invites/InvitesFirebase'
import {useAppDispatch} from '../../store/useAppDispatch'
import {UserJoinedCommunity} from '../groupsActions'
import {GroupMembership} from './GroupMembership'
import {acceptInvite, functionBehind, joinByInvite, requestToJoin} from './joinCalls'
import {JoinAction} from './joinRules'
import {type JoinInputs, type Situation} from './useJoinSituation'
import {useShowJoinError} from './useShowJoinError'

export type JoinButtonState =
  | 'ACCEPTING_INVITE'
  | 'BUSY'
  | 'DECLINING_INVITE'
  | 'IDLE'
  | 'LOGIN_SUCCESS'
  | 'START_MEMBERSHIP_PRESSED'

type Prompt = 'createAccount' | 'nameRequired' | 'requestFlow'

const navigationDelay = 1000
/** How long an action that is due waits for what decides it. */
const patience = 15_000
/** How long a name that was just saved may take to arrive. */
const namePatience = 3000

/** What the button is doing, what it asks of the person first, and what its presses do. */
export const useJoinButton = (
  situation: Situation,
  {invite, membership}: JoinInputs,
  buttons: RefObject<HostInstance | null>,
) => {
  const {action, communityId, fullName, isKnown, onStartMembership, userId} = situation
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const openRecordLink = useOpenRecordLink()
  const showError = useShowJoinError(buttons)
  const [state, setState] = useState<JoinButtonState>('IDLE')
  const [prompt, setPrompt] = useState<Prompt | null>(null)
  const [isRequestDue, setIsRequestDue] = useState(false)
  const inviteId = invite?.inviteId ?? ''

  const stopFor = (reason: Prompt) => {
    setState('IDLE')
    setPrompt(reason)
    return false
  }
  const mayGoOn = () => {
    if (!userId) return stopFor('createAccount')
    return fullName ? true : stopFor('nameRequired')
  }

  const acceptAndEnter = async () => {
    if (!invite) return
    LogInviteAccepted(logger, invite)
    await joinByInvite({communityId, inviteId, logger})
    if (membership === GroupMembership.NONE) {
      dispatch(UserJoinedCommunity({communityId, member: {id: userId}, userId}))
    }
    LogInviteSuccess(logger, invite)
    const {deeplink = ''} = invite
    setTimeout(() => {
      const isElsewhere = deeplink !== '' && deeplink !== ZorviLinks.GroupPage(communityId)
      if (isElsewhere && openRecordLink(deeplink)) return
      dispatch(navigation.goToGroup_Members(communityId))
    }, navigationDelay)
  }

  const run = async () => {
    setState(action === JoinAction.ACCEPT_INVITE ? 'ACCEPTING_INVITE' : 'BUSY')
    try {
      if (action === JoinAction.ACCEPT_INVITE) {
        await acceptAndEnter()
        // The button rests until the group opens.
        return
      }
      if (action === JoinAction.REQUEST_TO_JOIN) {
        await requestToJoin({communityId, inviteId, logger})
      }
      if (action === JoinAction.JOIN_NOW) {
        await dispatch(
          MembersFirebase.JoinCommunity({communityId, logger, nav: navigation, userId}),
        )
      }
      if (action === JoinAction.START_MEMBERSHIP) onStartMembership('groupPage')
    } catch {
      showError(TestId.Discovery_JoinError)
    }
    setState('IDLE')
  }

  // Whoever has just signed in may turn out to be a member, or to be let in by request only; and a
  // name that was just saved reaches the device a little later.
  const isDue = state === 'LOGIN_SUCCESS' || isRequestDue
  const isReady = isKnown && (!isRequestDue || fullName !== '')
  const runDue = useEffectEvent(() => {
    setIsRequestDue(false)
    void run()
  })
  const giveUp = useEffectEvent(() => {
    setIsRequestDue(false)
    if (isKnown) {
      stopFor('nameRequired')
      return
    }
    setState('IDLE')
    showError(TestId.Discovery_JoinError)
  })
  useEffect(() => {
    if (!isDue) return undefined
    const timer = isReady
      ? setTimeout(() => runDue())
      : setTimeout(() => giveUp(), isKnown ? namePatience : patience)
    return () => clearTimeout(timer)
  }, [isDue, isKnown, isReady])

  const neededFunction = functionBehind(action, inviteId)
  useEffect(() => {
    if (neededFunction) void WarmUpFunction(neededFunction, logger)
  }, [logger, neededFunction])

  return {
    dismissPrompt: (dismissed: Prompt) =>
      // The request flow reports its end twice; by then another question may have taken its place.
      setPrompt(shown => (shown === dismissed ? null : shown)),
    prompt,
    state,

    onAccept: () => {
      if (mayGoOn()) void run()
    },
    onDecline: async () => {
      setState('DECLINING_INVITE')
      try {
        await InvitesFirebase.DeclinePersonalInvite(userId, inviteId)
        setTimeout(() => {
          if (!openRecordLink(invite?.deeplink ?? '')) navigation.goToDeepLink(ZorviLinks.Home())
        }, navigationDelay)
      } catch (error) {
        logger.logError(error, 'declining invite', {inviteId})
        showError()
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
      try {
        if (inviteId) await acceptInvite(inviteId, logger)
      } catch {
        return
      }
      setState('START_MEMBERSHIP_PRESSED')
      onStartMembership('groupPage')
      setState('IDLE')
    },
  }
}
