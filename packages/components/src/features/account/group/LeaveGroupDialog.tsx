import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {useIsLastMember} from '@/features/groups/useIsLastMember'
import {useLeaveGroup} from '@/features/groups/useLeaveGroup'
import {useSuccessorNote} from '@/features/groups/useSuccessorNote'
import {useMyEventsQuery} from '@/model/events/queries/useMyEventsQuery'
import {IsPrivateEvent} from '@/model/events/rules/eventRights'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useContinueWhenFocused} from '@/model/navigation/useContinueWhenFocused'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {lapsedStatuses, PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {
  selectUserGroupSubscription,
  selectUserMembershipStatus,
  selectUserSubscriptionsLoaded,
} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {MarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {TestId} from '@/ui/testIds/TestId'

const {NONE, PAUSED, TRIALING} = PaidMembershipStatus
/** Statuses without a subscription that renews. */
const unpaidStatuses: readonly (string | undefined)[] = [...lapsedStatuses, NONE, TRIALING]

/** Asks before leaving a group. Mentions that a paid membership ends as well, if there is one. */
export function LeaveGroupDialog(props: {onDismiss: () => void; visible: boolean}) {
  const {onDismiss, visible} = props
  const continueWhenFocused = useContinueWhenFocused()
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const membership = useSelector((state: RootState) =>
    selectUserMembershipStatus(state, communityId),
  )
  const hasSubscription = useSelector(
    (state: RootState) => selectUserGroupSubscription(state, communityId) !== null,
  )
  const areSubscriptionsLoaded = useSelector(selectUserSubscriptionsLoaded)
  const {isLeaving, leave, cancelNavigation} = useLeaveGroup({
    communityId,
    onLeft: () => {
      continueWhenFocused(() => navigation.goToDeepLink(ZorviLinks.MyAccount()))
      onDismiss()
    },
  })
  const dismiss = () => {
    cancelNavigation()
    onDismiss()
  }

  const sellsMemberships = communityProfile?.membershipAcceptedProductIds !== undefined
  // While the status is loading, the dialog can't say whether a paid membership ends.
  // Exempt members may have a paused subscription or none.
  const isExempt = membership?.status === PAUSED
  const isStatusLoaded =
    !sellsMemberships || (membership !== null && (!isExempt || areSubscriptionsLoaded))
  const hasPaidMembership =
    isStatusLoaded &&
    !!membership?.status &&
    !unpaidStatuses.includes(membership.status) &&
    (!isExempt || hasSubscription)

  const {data: ownEvents, isLoading: areEventsLoading} = useMyEventsQuery(visible ? 'upcoming' : '')
  // Members who leave lose their places at private events. When the last member leaves, all events are canceled.
  const isLastMember = useIsLastMember(communityId)
  const keepsPlaces =
    !isLastMember &&
    ownEvents?.myEvents.some(
      event => event.communityId === communityId && !event.canceled && !IsPrivateEvent(event),
    )
  const question = t(
    hasPaidMembership ? 'groupSettings:leaveAnytimePaid' : 'groupSettings:leaveAnytime',
    {communityName: communityProfile?.communityName ?? ''},
  )

  return (
    <NewZorviDialog
      actions={null}
      body={[
        question,
        keepsPlaces && t('groupSettings:keptRegistrations'),
        useSuccessorNote(communityId),
      ]
        .filter(Boolean)
        .join('\n\n')}
      onDismiss={dismiss}
      title={t(hasPaidMembership ? 'groupSettings:leavePaidTitle' : 'groupDiscovery:areYouLeaving')}
      visible={visible}
    >
      <MarkSending isSending={isLeaving} />
      <View style={styles.buttons}>
        <NewZorviButton
          busy={isLeaving || !isStatusLoaded || areEventsLoading}
          color={NewPalette.error.base}
          label={t('groupDiscovery:leave')}
          mode="outlined"
          onPress={() => void leave()}
          size="medium"
          testID={TestId.GroupSettings_LeaveGroupConfirm}
        />
        <NewZorviButton
          disabled={isLeaving}
          label={t('groupDiscovery:stay')}
          onPress={onDismiss}
          size="medium"
        />
      </View>
    </NewZorviDialog>
  )
}

const styles = StyleSheet.create({buttons: {gap: 8, marginTop: 16}})
