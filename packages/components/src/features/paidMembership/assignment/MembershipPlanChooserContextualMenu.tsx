import CornerDownRight from 'lucide-react-native/icons/corner-down-right'
import {useEffect, useState} from 'react'
import {Animated, ScrollView, StyleSheet, View} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {MemberFacingMembershipTier} from '@/features/payments/plans/MemberFacingMembershipTier'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {selectActiveGroupActiveMembershipPlans} from '@/model/payments/plans/planSelectors'
import type {RootState} from '@/model/store/RootState'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {selectedState} from '@/ui/look/selectedState'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type MembershipPlanChooserContextualMenuProps = {
  communityId: string
  /** The day on which billing for the new plan starts, if known. */
  nextBillingCycle?: string
  onDismiss: () => void
  /** The caller closes the menu. */
  onSave: (plan: MembershipPlanRecord) => void
  selectedPlanId: string
  visible: boolean
}

/** Lists the group's plans. Choosing one asks for confirmation. */
export function MembershipPlanChooserContextualMenu({
  onDismiss,
  visible,
  ...menu
}: MembershipPlanChooserContextualMenuProps) {
  return (
    <NativeModal closeButton onDismiss={onDismiss} visible={visible}>
      {visible && <PlanPanels {...menu} onDismiss={onDismiss} />}
    </NativeModal>
  )
}

type PlanPanelsProps = Omit<MembershipPlanChooserContextualMenuProps, 'visible'>

function PlanPanels({
  communityId,
  nextBillingCycle = '',
  onDismiss,
  onSave,
  selectedPlanId,
}: PlanPanelsProps) {
  const plans = useSelector((state: RootState) =>
    selectActiveGroupActiveMembershipPlans(state, communityId),
  )
  const [targetId, setTargetId] = useState('')
  // If another leader deletes the plan, the list returns.
  const target = plans.find(({id}) => id === targetId) ?? null
  const [width, setWidth] = useState(0)
  const offset = useSlide(target ? -width : 0)
  const {bottom, top} = useSafeAreaInsets()
  // The modal's close button floats over its top edge.
  const padding = {paddingBottom: bottom + StyleConstants.SPACING, paddingTop: top + 56}

  const choose = (plan: MembershipPlanRecord) => {
    if (plan.id === selectedPlanId) onDismiss()
    else setTargetId(plan.id ?? '')
  }
  return (
    <View onLayout={({nativeEvent}) => setWidth(nativeEvent.layout.width)} style={styles.window}>
      <Animated.View style={[styles.panels, {transform: [{translateX: offset}], width: 2 * width}]}>
        <ScrollView aria-hidden={target !== null} contentContainerStyle={padding} style={{width}}>
          <ZorviContainer maxWidth="xs" style={styles.panel}>
            <ZorviTypography role="heading" variant="title2-semibold">
              {t('memberships:changePlan')}
            </ZorviTypography>
            {plans.map((plan, index) => (
              <FadingPressable
                accessibilityLabel={plan.name}
                {...selectedState(plan.id === selectedPlanId)}
                disabled={target !== null}
                key={plan.id}
                onPress={() => choose(plan)}
                role="button"
                testID={`membership-tier-${index + 1}`}
              >
                <MemberFacingMembershipTier plan={plan} selected={plan.id === selectedPlanId} />
              </FadingPressable>
            ))}
          </ZorviContainer>
        </ScrollView>
        <View style={[padding, {width}]}>
          {target && (
            <ZorviContainer maxWidth="xs" style={styles.panel}>
              <ZorviTypography role="heading" variant="title2-semibold">
                {t('planMembers:moveTitle', {planName: target.name ?? ''})}
              </ZorviTypography>
              <ZorviTypography>
                {nextBillingCycle
                  ? t('planMembers:moveExplanationFrom', {day: nextBillingCycle})
                  : t('planMembers:moveExplanation')}
              </ZorviTypography>
              <NewZorviButton
                IconLeft={CornerDownRight}
                label={t('planMembers:move')}
                onPress={() => {
                  onSave(target)
                  setTargetId('')
                }}
                size="medium"
                testID={TestId.MembershipTierRequest_MoveToTier}
              />
              <NewZorviButton
                color={NewPalette.grey[100]}
                label={t('planMembers:back')}
                labelColor={NewPalette.fg}
                onPress={() => setTargetId('')}
                size="medium"
              />
            </ZorviContainer>
          )}
        </View>
      </Animated.View>
    </View>
  )
}

const useSlide = (toValue: number) => {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const [offset] = useState(() => new Animated.Value(0))
  useEffect(() => {
    const duration = ANIMATIONS_DISABLED ? 0 : 250
    const animation = Motion.timing(offset, {duration, toValue, useNativeDriver: false})
    animation.start()
    return () => animation.stop()
  }, [ANIMATIONS_DISABLED, offset, toValue])
  return offset
}

const styles = StyleSheet.create({
  panel: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  panels: {flex: 1, flexDirection: 'row'},
  window: {flex: 1, overflow: 'hidden'},
})
