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
import {BannedError} from './useJoinErrors'
import type {JoinInputs, JoinSituation} from './useJoinSituation'

export const navigationDelay = 1000

/** Performs the action that the join button offers. Throws if the back end rejects it. */
export const useJoinAction = (
  {action, communityId, isBanned, onStartMembership, userId}: JoinSituation,
  {communityProfile, invite, membership}: JoinInputs,
) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const openRecordLink = useOpenRecordLink()
  const continueWhenFocused = useContinueWhenFocused()
  const screen = useContext(NavigationContext)
  const inviteId = invite?.inviteId ?? ''
  const isMounted = useRef(false)
  useEffect(() => {
    isMounted.current = true
    return () => {
      isMounted.current = false
    }
  }, [])

  /** Only if the user is still on this screen. */
  const goToGroup_Members = (groupId: string) => {
    if (screen?.isFocused() !== false) navigation.goToGroup_Members(groupId)
  }

  const acceptInvite = async () => {
    if (!invite) return
    LogInviteAccepted(logger, invite)
    await joinByInvite({communityId, inviteId, logger})
    if (membership === GroupMembership.NONE) {
      dispatch(UserJoinedCommunity({communityId, member: {id: userId}, userId}))
    }
    LogInviteSuccess(logger, invite)
    const {deeplink = ''} = invite
    const openTarget = () => {
      // Another invitation may have been opened meanwhile.
      if (!isMounted.current) return
      const hasOwnTarget = deeplink !== '' && deeplink !== ZorviLinks.GroupPage(communityId)
      if (hasOwnTarget && openRecordLink(deeplink)) return
      const isPlanOffered =
        !!invite.membership?.membershipTierId && !!communityProfile?.membershipAcceptedProductIds
      if (isPlanOffered && membership === GroupMembership.MEMBER) {
        // Members keep their plan until they confirm the new one, with its price, on this page.
        navigation.goToDeepLink(ZorviLinks.MyAccount_GroupSettings_Membership(communityId))
        return
      }
      navigation.goToGroup_Members(communityId)
    }
    setTimeout(() => continueWhenFocused(openTarget), navigationDelay)
  }

  return async () => {
    switch (action) {
      case JoinAction.ACCEPT_INVITE:
        return acceptInvite()
      case JoinAction.JOIN_NOW:
        await dispatch(
          MembersFirebase.JoinCommunity({communityId, logger, nav: {goToGroup_Members}, userId}),
        )
        return undefined
      case JoinAction.REQUEST_TO_JOIN:
        await requestToJoin({communityId, inviteId, logger})
        return undefined
      case JoinAction.START_MEMBERSHIP:
        // Rejects a banned user before they enter their card details.
        if (isBanned) throw new BannedError()
        onStartMembership('groupPage')
        return undefined
      default:
        return undefined
    }
  }
}
