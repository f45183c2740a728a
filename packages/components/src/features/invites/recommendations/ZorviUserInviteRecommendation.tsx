import {useContext} from 'react'
import {StyleSheet} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ActiveEventContext} from '@/model/events/openEvent/ActiveEventContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useCloseModals} from '@/ui/overlays/layers/modalContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {Avatar} from '@/ui/people/Avatar'
import {useUserProfile} from '@/ui/people/useUserProfile'
import {InviteeName} from './InviteeName'
import {AVATAR_SIZE, InviteStyles} from './InviteStyles'
import {useCreatePersonalInviteMutation} from './useCreatePersonalInviteMutation'
import {useRemoveInviteRecommendationMutation} from './useRemoveInviteRecommendationMutation'

type ZorviUserInviteRecommendationProps = {
  contactBookName: string
  context: string
  inviteeUserId: string
}

/** A user of the app, who is invited inside the app. */
export function ZorviUserInviteRecommendation({
  contactBookName,
  context,
  inviteeUserId,
}: ZorviUserInviteRecommendationProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const showSnackbar = useShowSnackbar()
  const {communityId} = useContext(CommunityContext)
  // On an event's page, the person is invited to the event, otherwise to the group.
  const [{event}] = useContext(ActiveEventContext)
  const profile = useUserProfile(inviteeUserId)
  const closeModals = useCloseModals()
  const creation = useCreatePersonalInviteMutation()
  const removal = useRemoveInviteRecommendationMutation()

  const invite = async () => {
    logger.logEvent(AnalyticsEvent.InviteRecommendations_Invite, {
      context,
      inviteeUserId,
      type: 'zorviUser',
    })
    try {
      await creation.mutateAsync(
        event
          ? {eventId: event.eventId ?? '', type: 'eventInvites', userIds: [inviteeUserId]}
          : {
              communityId,
              context: 'inviteRecommendation',
              type: 'personalInvite',
              userId: inviteeUserId,
            },
      )
    } catch {
      showSnackbar({text: t('shared:genericErrorShort'), variant: 'danger'})
      return
    }
    // After an event invitation, the person stays recommended for the group.
    if (event) return
    removal.mutate({communityId, type: 'inviteRecommendation', userId: inviteeUserId})
  }

  return (
    <>
      <FadingPressable
        onPress={() => {
          closeModals()
          navigation.goToUserProfile({userId: inviteeUserId})
        }}
        style={[InviteStyles.row, styles.person]}
      >
        <Avatar size={AVATAR_SIZE} userId={inviteeUserId} />
        <InviteeName name={profile?.fullName || contactBookName} note={t('invites:onZorvi')} />
      </FadingPressable>
      {/* VoiceOver can't reach a button inside another pressable element. */}
      <NewZorviButton
        busy={creation.isPending}
        label={t('invites:invite')}
        mode="outlined"
        onPress={() => void invite()}
        size="medium"
        style={InviteStyles.inviteButton}
      />
    </>
  )
}

const styles = StyleSheet.create({person: {flex: 1, width: 'auto'}})
