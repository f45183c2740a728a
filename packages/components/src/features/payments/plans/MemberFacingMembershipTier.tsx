import {StyleSheet, View} from 'react-native'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {SharedMembershipTierUtils} from '@/model/payments/membershipRules'
import {addDays, countUnits, dayText} from '@/model/time/dates'
import {useClock, useToday} from '@/model/time/useClock'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {LineItem} from './LineItem'
import {MembershipTierLineItems} from './MembershipTierLineItems'

export type AdditionalLineItem = {color?: string; label: string; value: string}

type MemberFacingMembershipTierProps = {
  additionalLineItems?: readonly AdditionalLineItem[]
  /** The fixed end of a trial. Takes precedence over `freeTrialNumDays`. */
  freeTrialEnd?: number
  freeTrialNumDays?: number
  plan: MembershipPlanRecord | null | undefined
  selected?: boolean
  /** Hides the description, the approval note and the trial. */
  showPriceOnly?: boolean
}

/** Trials of this many days or more show their end date instead of their length. */
const longTrial = 35

/** A plan as members see it. */
export function MemberFacingMembershipTier({
  additionalLineItems = [],
  freeTrialEnd,
  freeTrialNumDays = 0,
  plan,
  selected = false,
  showPriceOnly = false,
}: MemberFacingMembershipTierProps) {
  const {t} = useTranslation()
  if (!plan) return null
  const hasPrice = !plan.requiresApproval || !SharedMembershipTierUtils.IsFree(plan)
  return (
    <View style={[styles.card, selected && styles.selectedCard]}>
      {plan.name ? <ZorviTypography variant="body1-medium">{plan.name}</ZorviTypography> : null}
      {!showPriceOnly && plan.description ? (
        <ZorviTypography color={NewPalette.grey[950]} style={styles.text} variant="body2-regular">
          {plan.description}
        </ZorviTypography>
      ) : null}
      {!showPriceOnly && plan.requiresApproval && (
        <ZorviTypography
          color={NewPalette.error.base}
          testID={TestId.MembershipTierEdit_ApprovalRequiredText}
          variant="body2-regular"
        >
          {t('memberships:requiresApproval')}
        </ZorviTypography>
      )}
      <View style={styles.gap} />
      {!showPriceOnly && <FreeTrialLine days={freeTrialNumDays} end={freeTrialEnd} />}
      {hasPrice && <MembershipTierLineItems plan={plan} />}
      {additionalLineItems.map(({color, label, value}) =>
        label && value ? (
          <LineItem color={color} description={label} key={label} value={value} />
        ) : null,
      )}
    </View>
  )
}

function FreeTrialLine(props: {days: number; end: number | undefined}) {
  const {t} = useTranslation()
  const today = useToday()
  const {end = addDays(today, props.days)} = props
  // Rounds down to whole days.
  const days = useClock(now =>
    props.end === undefined ? props.days : Math.trunc(countUnits(now, props.end, 'days')),
  )
  if (days <= 0) return null
  return days < longTrial ? (
    <LineItem
      description={t('memberships:freeTrial')}
      value={t('memberships:freeTrialDays', {count: days})}
    />
  ) : (
    <LineItem description={t('memberships:freeTrialEnds')} value={dayText(end)} />
  )
}

const styles = StyleSheet.create({
  card: {
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 2,
    padding: StyleConstants.SPACING,
    width: '100%',
  },
  gap: {height: 4},
  selectedCard: {borderColor: NewPalette.primary.base},
  text: {marginTop: 4},
})
