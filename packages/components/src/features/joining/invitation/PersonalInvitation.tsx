import {useEffect, useEffectEvent} from 'react'
import {StyleSheet, Text, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {UpdateInitialUserInfo} from '@/model/auth/authActions'
import {selectActiveUserId, selectAuthStateIsStable} from '@/model/auth/authSelectors'
import {GroupPageLeft, GroupPageVisited} from '@/model/groups/groupsActions'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import {acceptInvite} from '@/model/groups/join/joinCalls'
import {useGroupMembership} from '@/model/groups/join/useGroupMembership'
import {useCommunityProfile} from '@/model/groups/profile/useCommunityProfile'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {shownInvites} from '@/model/invites/shownInvites'
import {usePersonalInviteQuery} from '@/model/invites/usePersonalInviteQuery'
import {useOpenRecordLink} from '@/model/navigation/links/useOpenRecordLink'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {ViewStyles} from '@/ui/look/viewStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {GroupPage} from '@/features/groups/groupPage/GroupPage'

/** Prefills the sign-up form with the name and e-mail address that the inviter entered. */
const usePrefilledSignUp = (invite: PersonalInvite | null | undefined) => {
  const dispatch = useAppDispatch()
  const isStable = useSelector(selectAuthStateIsStable)
  const isVisitor = useSelector(selectActiveUserId) === '' && isStable
  useEffect(() => {
    if (!invite || !isVisitor) return
    const {email = '', firstName = '', lastName = ''} = invite.invitee ?? {}
    dispatch(UpdateInitialUserInfo({email, firstName, lastName}))
  }, [dispatch, invite, isVisitor])
}

const useGroupVisit = (communityId: string) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (!communityId) return undefined
    dispatch(GroupPageVisited(communityId))
    return () => void dispatch(GroupPageLeft())
  }, [communityId, dispatch])
}

/** Closes an e-mail invitation when the invited user is a member, even if they joined another way. */
const useCloseInviteOfMember = (
  invite: PersonalInvite | null | undefined,
  membership: GroupMembership,
) => {
  const logger = useLoggingService()
  const closedInviteId =
    membership === GroupMembership.MEMBER && invite?.invitee ? invite.inviteId : undefined
  useEffect(() => {
    if (!closedInviteId) return
    acceptInvite(closedInviteId, logger).catch((error: unknown) =>
      logger.logError(error, 'failed to close an invitation', {inviteId: closedInviteId}),
    )
  }, [closedInviteId, logger])
}

type PersonalInvitationProps = {
  /** The group in the invitation's URL, which opens on closing if the invitation has no link. */
  fallbackCommunityId: string
  inviteId: string
}

/** The target of an invite link: the group with buttons to accept, or a redirect to the event. */
export function PersonalInvitation({fallbackCommunityId, inviteId}: PersonalInvitationProps) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const openRecordLink = useOpenRecordLink()
  const {data: invite, isError, isLoading, refetch} = usePersonalInviteQuery(inviteId)
  const communityId = invite?.communityId ?? ''
  const profile = useCommunityProfile(communityId)
  const membership = useGroupMembership(communityId)
  usePrefilledSignUp(invite)
  useGroupVisit(communityId)
  useCloseInviteOfMember(invite, membership)
  useEffect(() => void shownInvites.add(inviteId), [inviteId])

  const eventLink = invite && !communityId ? invite.deeplink : undefined
  const openEvent = useEffectEvent((link: string) => openRecordLink(link, {replace: true}))
  useEffect(() => {
    if (eventLink) openEvent(eventLink)
  }, [eventLink])

  const leave = () => {
    logger.logEvent(AnalyticsEvent.BACK)
    const group = fallbackCommunityId && ZorviLinks.GroupPage(fallbackCommunityId)
    if (!openRecordLink(invite?.deeplink || group)) navigation.goToDeepLink(ZorviLinks.Home())
  }

  if (isError && !invite) {
    return (
      <View style={styles.centered}>
        <CloseHeader onClose={leave} />
        <RetryNote onRetry={refetch} />
      </View>
    )
  }
  if (!invite && !isLoading) return <NoInvitation onBack={leave} />
  return (
    <>
      <CloseHeader onClose={leave} />
      {invite && profile ? (
        <GroupPage communityProfile={profile} groupMembership={membership} invite={invite} />
      ) : (
        <LoadingScreen />
      )}
    </>
  )
}

function CloseHeader({onClose}: {onClose: () => void}) {
  return (
    <MobileHeader
      left={<CloseButton backgroundColor={NewPalette.bg} onPress={onClose} />}
      transparent
    />
  )
}

/** Shown when the invitation doesn't exist. */
function NoInvitation({onBack}: {onBack: () => void}) {
  const {t} = useTranslation()
  return (
    <View style={[styles.centered, styles.inverted]}>
      <Text role="heading" style={[TextStyles.h6, TextStyles.center, styles.onInverted]}>
        {t('invites:notFound')}
      </Text>
      <ZorviTypography align="center" color={NewPalette.bg}>
        {t('invites:notFoundBody')}
      </ZorviTypography>
      <NewZorviButton
        color={NewPalette.bg}
        label={t('shared:back')}
        labelColor={NewPalette.fg}
        onPress={onBack}
        size="large"
        testID={TestId.Invite_Error_GoBack}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  centered: {
    ...ViewStyles.Centered,
    gap: StyleConstants.SPACING,
    padding: StyleConstants.SPACING * 2,
  },
  inverted: {backgroundColor: NewPalette.fg},
  onInverted: {color: NewPalette.bg},
})
