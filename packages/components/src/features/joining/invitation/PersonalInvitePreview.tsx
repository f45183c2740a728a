import {useEffect} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {MemberFacingMembershipTier} from '@/features/payments/plans/MemberFacingMembershipTier'
import type {PersonalInvite} from '@/model/invites/personalInvite'
import {PaidMembershipStatus} from '@/model/payments/membershipRecords'
import {ResolvePaidMembershipStatus} from '@/model/payments/membershipRules'
import {PaymentsFirebase} from '@/model/payments/PaymentsFirebase'
import {
  selectStripeMembershipTiers,
  selectUserMembershipStatus,
} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** The membership that an invitation to a group includes. */
export function PersonalInvitePreview({invite}: {invite: PersonalInvite | undefined}) {
  return invite ? <InviteMembership invite={invite} style={styles.preview} /> : null
}

const useMembershipTier = (planId: string) => {
  const dispatch = useAppDispatch()
  useEffect(() => {
    if (planId) dispatch(PaymentsFirebase.StripeSubscriptions_MembershipPlanListener(planId))
  }, [dispatch, planId])
  return useSelector(selectStripeMembershipTiers)[planId] ?? null
}

type InviteMembershipProps = {invite: PersonalInvite; style?: StyleProp<ViewStyle>}

/** The membership plan included in an invitation, and its free trial. */
export function InviteMembership({invite, style}: InviteMembershipProps) {
  const {communityId = '', membership = {}} = invite
  const {t} = useTranslation()
  const status = useSelector((state: RootState) => selectUserMembershipStatus(state, communityId))
  // Each user gets one free trial per group.
  const hasTrial = ResolvePaidMembershipStatus(status) === PaidMembershipStatus.NONE
  const plan = useMembershipTier(membership.membershipTierId ?? '')
  if (!plan) return null
  return (
    <View style={[styles.membership, style]} testID={TestId.Invite_Membership}>
      <ZorviTypography role="heading" style={TextStyles.bold}>
        {t('memberships:yourMembershipTier')}
      </ZorviTypography>
      <MemberFacingMembershipTier
        freeTrialEnd={(hasTrial && membership.freeTrialEnd) || undefined}
        freeTrialNumDays={hasTrial ? membership.freeTrialDurationDays : 0}
        plan={plan}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  membership: {gap: 8},
  preview: {marginVertical: StyleConstants.SPACING / 2},
})
