import CircleCheck from 'lucide-react-native/icons/circle-check'
import Plus from 'lucide-react-native/icons/plus'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {MemberFacingMembershipTier} from '@/features/payments/plans/MemberFacingMembershipTier'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {selectActiveGroupAllMembershipPlanUserIds} from '@/model/payments/plans/planSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {HeaderToggle} from '@/ui/layout/HeaderToggle'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {FullScreenToast} from '@/ui/overlays/FullScreenToast'
import {TestId} from '@/ui/testIds/TestId'
import {MembershipTiersListUiState as UiState} from './MembershipTiersListUiState'
import {PlanMenu} from './PlanMenu'
import type {useChangePlan} from './useChangePlan'

/** The menu keeps its content until its closing animation ends, in ms. */
const menuClosingDelay = 250

type MembershipTiersListProps = {
  allTiers: readonly MembershipPlanRecord[]
  change: ReturnType<typeof useChangePlan>
}

/** A group's plans, visible ones first. Pressing a plan opens its menu. */
export function MembershipTiersList({allTiers, change}: MembershipTiersListProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {alert, deletePlan, endChange, makePrimary, uiState} = change
  const [isMenuOpen, setIsMenuOpen] = useState(false)
  const [selectedId, setSelectedId] = useState('')

  const openMenu = (tierId: string) => {
    logger.logEvent(AnalyticsEvent.MEMBERSHIP_TIER_MENU_OPEN, {tierId})
    setSelectedId(tierId)
    setIsMenuOpen(true)
  }
  const closeMenu = () => {
    setIsMenuOpen(false)
    setTimeout(
      () => setSelectedId(current => (current === selectedId ? '' : current)),
      menuClosingDelay,
    )
  }
  return (
    <HeaderToggle
      defaultShown
      testID={TestId.MembershipTierEdit_OpenTierLists}
      title={t('adminSettings:membershipTiers')}
    >
      <View style={styles.lists}>
        <NewZorviButton
          IconLeft={Plus}
          label={t('memberships:addTier')}
          mode="outlined"
          onPress={() => navigation.goToGroupAdmin_CreateMembershipTier()}
          size="medium"
          testID={TestId.MembershipTierEdit_AddTier}
        />
        <PlanSection
          onPress={openMenu}
          plans={allTiers.filter(({userVisible}) => userVisible)}
          section="visible"
          testID={TestId.MembershipTierEdit_VisibleToMembers_ToggleOn}
          title={t('memberships:visibleTiers')}
        />
        <PlanSection
          onPress={openMenu}
          plans={allTiers.filter(({userVisible}) => !userVisible)}
          section="hidden"
          testID={TestId.MembershipTierEdit_HiddenToMembers_ToggleOn}
          title={t('memberships:hiddenTiers')}
        />
      </View>
      <PlanMenu
        onDelete={deletePlan}
        onDismiss={closeMenu}
        onMakePrimary={makePrimary}
        plan={allTiers.find(({id}) => id === selectedId)}
        visible={isMenuOpen}
      />
      <FullScreenToast
        Icon={CircleCheck}
        onDismiss={endChange}
        text={t(
          uiState === UiState.DELETE_COMPLETE
            ? 'memberships:tierDeleted'
            : 'memberships:tierUpdated',
        )}
        visible={uiState === UiState.SAVE_COMPLETE || uiState === UiState.DELETE_COMPLETE}
      />
      <ZorviAlert onDismiss={endChange} text={alert} />
    </HeaderToggle>
  )
}

type PlanSectionProps = {
  onPress: (planId: string) => void
  plans: readonly MembershipPlanRecord[]
  section: 'hidden' | 'visible'
  testID: string
  title: string
}

function PlanSection({onPress, plans, section, testID, title}: PlanSectionProps) {
  const {t} = useTranslation()
  const userIds = useSelector(selectActiveGroupAllMembershipPlanUserIds)
  if (plans.length === 0) return null
  return (
    <HeaderToggle defaultShown testID={testID} title={title}>
      <View style={styles.cards}>
        {plans.map((plan, index) => {
          const count = userIds.get(plan.id ?? '')?.size ?? 0
          return (
            <FadingPressable
              key={plan.id}
              onPress={() => onPress(plan.id ?? '')}
              role="button"
              testID={`membership-tier-${section}-${index + 1}`}
            >
              <MemberFacingMembershipTier
                additionalLineItems={[
                  {label: t('memberships:memberCount'), value: count ? String(count) : ''},
                ]}
                plan={plan}
              />
            </FadingPressable>
          )
        })}
      </View>
    </HeaderToggle>
  )
}

const styles = StyleSheet.create({
  cards: {gap: StyleConstants.SPACING / 2, marginTop: 4},
  lists: {gap: StyleConstants.SPACING, marginTop: 8},
})
