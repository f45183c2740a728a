import {NavigationContext} from '@react-navigation/native'
import {useContext, useEffect, useRef} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {UserJoinedCommunity} from '@/model/groups/groupsActions'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import {joinByInvite, requestToJoin} from '@/model/groups/join/joinCalls'
import {JoinAction} from '@/model/groups/join/joinRules'
import {LogInviteAccepted, LogInviteSuccess} from '@/model/invites/inviteEvents'
import {MembersFirebase} from '@/model/members/MembersFirebase'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {ShutOutError} from './useJoinErrors'
import type {JoinInputs, Situation} from './useJoinSituation'

export const navigationDelay = 1000

/** Does what the button offers; fails when the back end refuses. */
export const useJoinAction = (
  {action, communityId, isBanned, onStartMembership, userId}: Situation,
  {invite, membership}: JoinInputs,
) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const openRecordLink = useOpenRecordLink()
  const leadOn = useContinueWhenFocused()
  const screen = useContext(NavigationContext)
  const inviteId = invite?.inviteId ?? ''
  const isOnScreen = useRef(false)
  useEffect(() => {
    isOnScreen.current = true
    return () => {
      isOnScreen.current = false
    }
  }, [])

  /** Whoever has left the screen meanwhile stays where they are. */
  const goToGroup_Members = (groupId: string) => {
    if (screen?.isFocused() !== false) navigation.goToGroup_Members(groupId)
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
    const enter = () => {
      // Another invitation may have been opened meanwhile.
      if (!isOnScreen.current) return
      const isElsewhere = deeplink !== '' && deeplink !== ZorviLinks.GroupPage(communityId)
      if (isElsewhere && openRecordLink(deeplink)) return
      navigation.goToGroup_Members(communityId)
    }
    setTimeout(() => leadOn(enter), navigationDelay)
  }

  return async () => {
    switch (action) {
      case JoinAction.ACCEPT_INVITE:
        return acceptAndEnter()
      case JoinAction.JOIN_NOW:
        await dispatch(
          MembersFirebase.JoinCommunity({communityId, logger, nav: {goToGroup_Members}, userId}),
        )
        return undefined
      case JoinAction.REQUEST_TO_JOIN:
        await requestToJoin({communityId, inviteId, logger})
        return undefined
      case JoinAction.START_MEMBERSHIP:
        // Nobody fills in a card for a group that won't have them.
        if (isBanned) throw new ShutOutError()
        onStartMembership('groupPage')
        return undefined
      default:
        return undefined
    }
  }
}
