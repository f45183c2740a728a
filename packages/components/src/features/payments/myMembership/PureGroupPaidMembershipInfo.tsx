import {StyleSheet, View} from 'react-native'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {formatDay, formatOrdinalDay} from '@/model/payments/dayTexts'
import {
  type MembershipPlanRecord,
  PaidMembershipStatus,
  type SubscriptionRecord,
} from '@/model/payments/membershipRecords'
import {SharedMembershipTierUtils} from '@/model/payments/membershipRules'
import {t} from '@/translations/translate'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {SlowLoadingNote} from '@/ui/layout/notes/SlowLoadingNote'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {isOneTimeCharge} from '../paywall/paywallDecision'
import {
  type AdditionalLineItem,
  MemberFacingMembershipTier,
} from '../plans/MemberFacingMembershipTier'
import {SupportingMembershipPromo} from '../promotion/SupportingMembershipPromo'
import {MembershipActions, type Operation} from './MembershipActions'
import {describeStatus, findPossibleActions} from './membershipSummary'

type PureGroupPaidMembershipInfoProps = {
  canUpgradeMembership: boolean
  communityProfile: CommunityProfileRecord | null
  freeTrialEnd: number
  membershipTier: MembershipPlanRecord | null
  nextMembershipTier: MembershipPlanRecord | null
  onCancelChanges: Operation
  onCancelMembership: Operation
  onChangeMembership: () => void
  onRestoreMembership: Operation
  onStartMembership: () => void
  paidMembershipStatus: PaidMembershipStatus
  /** the plan with which a canceled membership continues, if it is a different one */
  restoredPlan?: MembershipPlanRecord | null
  subscription: SubscriptionRecord | null
}

/** The status of the user's membership in a group, with its actions. */
export function PureGroupPaidMembershipInfo(props: PureGroupPaidMembershipInfoProps) {
  const {communityProfile, onStartMembership, paidMembershipStatus} = props
  const navigation = useZorviNavigation()
  const {t} = useTranslation()

  if (paidMembershipStatus === PaidMembershipStatus.TRIALING) {
    return (
      <View style={styles.section}>
        <ZorviTypography>
          {t('myMembership:trial', {day: formatDay(props.freeTrialEnd)})}
        </ZorviTypography>
        <NewZorviButton
          label={t('supportingMemberships:seeMembershipOptions')}
          onPress={onStartMembership}
          size="medium"
          testID={TestId.MyMembership_Start}
        />
      </View>
    )
  }
  if (props.canUpgradeMembership) {
    return (
      <SupportingMembershipPromo
        communityId={communityProfile?.communityId ?? ''}
        onDismiss={() => navigation.goBack()}
        onStartMembership={onStartMembership}
      />
    )
  }
  if (paidMembershipStatus === PaidMembershipStatus.UNKNOWN) {
    return (
      <View>
        <SlowLoadingNote />
        <Spinner size="large" />
      </View>
    )
  }
  if (paidMembershipStatus === PaidMembershipStatus.PAUSED) {
    return (
      <View style={styles.section} testID={TestId.MyMembership_Summary}>
        <ZorviTypography>{t('myMembership:paused')}</ZorviTypography>
      </View>
    )
  }
  return <Membership {...props} />
}

function Membership(props: PureGroupPaidMembershipInfoProps) {
  const {membershipTier: plan, nextMembershipTier: nextPlan, subscription} = props
  const possibleActions = findPossibleActions({nextPlan, plan, subscription})
  const periodEnd = formatOrdinalDay(subscription?.currentPeriodEndTimestamp ?? 0)
  return (
    <>
      <Summary {...props} isEnding={possibleActions.isEnding} periodEnd={periodEnd} />
      <MembershipActions {...props} periodEnd={periodEnd} possibleActions={possibleActions} />
    </>
  )
}

function Summary({
  isEnding,
  periodEnd,
  membershipTier: plan,
  nextMembershipTier: nextPlan,
  paidMembershipStatus,
  subscription,
}: PureGroupPaidMembershipInfoProps & {isEnding: boolean; periodEnd: string}) {
  const status = describeStatus(paidMembershipStatus, subscription?.cancelAtPeriodEnd ?? false)
  const hasDate = !SharedMembershipTierUtils.IsFree(plan) && !isOneTimeCharge(plan)
  const lines: AdditionalLineItem[] = [
    {color: status.color, label: t('myMembership:status'), value: status.label},
  ]
  if (hasDate) {
    const label = isEnding ? t('events:endDate') : t('myMembership:nextBilling')
    lines.push({label, value: periodEnd})
  }
  return (
    <View style={styles.section} testID={TestId.MyMembership_Summary}>
      {status.message !== '' && (
        <ZorviTypography color={NewPalette.error.base}>{status.message}</ZorviTypography>
      )}
      {nextPlan && <Heading text={t('myMembership:currentTier')} />}
      <MemberFacingMembershipTier additionalLineItems={lines} plan={plan} showPriceOnly />
      {nextPlan && (
        <>
          <Heading text={t('myMembership:switchingTo')} />
          <MemberFacingMembershipTier
            additionalLineItems={[{label: t('events:startDate'), value: periodEnd}]}
            plan={nextPlan}
            showPriceOnly
          />
        </>
      )}
    </View>
  )
}

const Heading = ({text}: {text: string}) => (
  <ZorviTypography role="heading" style={styles.heading} variant="body2-medium">
    {text}
  </ZorviTypography>
)

const styles = StyleSheet.create({
  heading: {textTransform: 'uppercase'},
  section: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
