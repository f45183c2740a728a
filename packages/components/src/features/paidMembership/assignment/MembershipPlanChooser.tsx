import ChevronDown from 'lucide-react-native/icons/chevron-down'
import CornerDownRight from 'lucide-react-native/icons/corner-down-right'
import {use, useReducer} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {refusalKey} from '@/model/data/calls/refusals'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {
  selectActiveGroupAllMembershipPlans,
  selectActiveGroupAllMembershipPlanUserIds,
} from '@/model/payments/plans/planSelectors'
import {usePaidMembershipSettings} from '@/model/payments/plans/usePaidMembershipSettings'
import {
  selectActiveGroupSubscriptions,
  selectStripeMembershipPlanAssignments,
} from '@/model/payments/stripeSelectors'
import type {RootState} from '@/model/store/RootState'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Spinner} from '@/ui/buttons/Spinner'
import {ErrorMessage} from '@/ui/inputs/ErrorMessage'
import {HorizontalSeparator} from '@/ui/layout/HorizontalSeparator'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {assignPlan} from './assignPlan'
import {MembershipPlanChooserContextualMenu} from './MembershipPlanChooserContextualMenu'
import {findNextBillingCycle} from './nextBillingCycle'
import {
  initialPlanChooserState,
  MembershipPlanChooserUiState,
  reducePlanChooser,
} from './planChooserState'

/** Shows a member's plan to admins, who can change it. */
export function MembershipPlanChooser({memberId}: {memberId: string}) {
  const {t} = useTranslation()
  const {communityId} = use(CommunityContext)
  usePaidMembershipSettings()
  const plans = useSelector((state: RootState) =>
    selectActiveGroupAllMembershipPlans(state, communityId),
  )
  const userIds = useSelector((state: RootState) =>
    selectActiveGroupAllMembershipPlanUserIds(state, communityId),
  )
  const assignments = useSelector(selectStripeMembershipPlanAssignments)[communityId]
  const subscription = useSelector((state: RootState) =>
    selectActiveGroupSubscriptions(state, communityId),
  )[memberId]
  const [state, dispatch] = useReducer(reducePlanChooser, initialPlanChooserState)
  useMarkSending(state.saveState === MembershipPlanChooserUiState.SAVING)
  if (Object.keys(plans).length === 0) return null

  const [planId = ''] = [...userIds].find(([, members]) => members.has(memberId)) ?? []
  const nextBillingCycle = findNextBillingCycle(subscription, plans[planId])

  const move = async (newPlanId: string) => {
    dispatch({planId: newPlanId, type: 'planChanged'})
    try {
      await assignPlan({assignments, communityId, planId: newPlanId, userIds: [memberId]})
      dispatch({type: 'saveSuccess'})
    } catch (error) {
      dispatch({refusal: refusalKey(error), type: 'saveError'})
    }
  }
  const isSaving = state.saveState === MembershipPlanChooserUiState.SAVING
  return (
    <View style={styles.chooser}>
      <HorizontalSeparator size={0} style={styles.separator} />
      <ZorviTypography variant="body1-medium">{t('adminSettings:membershipPlan')}</ZorviTypography>
      <FadingPressable
        disabled={isSaving}
        onPress={() => dispatch({type: 'menuOpened'})}
        role="button"
        style={styles.row}
      >
        <MembershipPlanLabel label={plans[planId]?.name || t('memberInsights:notSet')} />
        <ChevronDown color={NewPalette.fg} size={24} />
        {isSaving && <Spinner />}
      </FadingPressable>
      {state.saveState === MembershipPlanChooserUiState.ERROR && (
        <ErrorMessage
          text={state.refusal ? t(state.refusal) : `${t('shared:genericErrorShort')}!`}
        />
      )}
      <MembershipPlanChooserContextualMenu
        communityId={communityId}
        nextBillingCycle={nextBillingCycle}
        onDismiss={() => dispatch({type: 'menuClosed'})}
        onSave={plan => void move(plan.id ?? '')}
        selectedPlanId={planId}
        visible={state.showContextualMenu}
      />
      {nextBillingCycle !== '' && (
        <ZorviTypography color={NewPalette.grey[500]} variant="body2-regular">
          {t('planMembers:nextBillingCycle', {day: nextBillingCycle})}
        </ZorviTypography>
      )}
      <FullScreenToast
        Icon={CornerDownRight}
        onDismiss={() => dispatch({type: 'dismissConfirmation'})}
        text={t('memberships:movedToAnotherPlan', {name: plans[state.savingPlanId]?.name ?? ''})}
        visible={state.showConfirmation}
      />
    </View>
  )
}

export const MembershipPlanLabel = ({label}: {label: string}) => (
  <ZorviTypography numberOfLines={1} style={styles.label} variant="body1-semibold">
    {label}
  </ZorviTypography>
)

const styles = StyleSheet.create({
  chooser: {gap: 8},
  label: {flexShrink: 1},
  row: {
    ...ViewStyles.Row,
    alignSelf: 'flex-start',
    gap: 4,
    justifyContent: 'flex-start',
    minHeight: 40,
  },
  separator: {marginBottom: StyleConstants.SPACING},
})
