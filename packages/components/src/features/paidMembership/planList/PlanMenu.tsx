import CircleQuestionMark from 'lucide-react-native/icons/circle-question-mark'
import Copy from 'lucide-react-native/icons/copy'
import Pencil from 'lucide-react-native/icons/pencil'
import Star from 'lucide-react-native/icons/star'
import Trash from 'lucide-react-native/icons/trash'
import Users from 'lucide-react-native/icons/users'
import {use, useEffect, useEffectEvent} from 'react'
import {useSelector} from 'react-redux'
import {usePersonalInviteLink} from '@/features/invites/usePersonalInviteLink'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useZorviSupportChat} from '@/model/chat/useZorviSupportChat'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {MembershipPlanRecord} from '@/model/payments/membershipRecords'
import {
  selectActiveGroupActiveMembershipPlansForAmin,
  selectActiveGroupAllMembershipPlanUserIds,
  selectActiveGroupPaidMembershipSettings,
} from '@/model/payments/plans/planSelectors'
import {usePlanHolders} from '@/model/payments/plans/usePlanHolders'
import {selectActiveGroupSubscriptions} from '@/model/payments/stripeSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'
import {useCopyText} from '@/ui/overlays/snackbar/useCopyText'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {isMovingTo} from '../planMembers/planMembers'

type PlanMenuProps = {
  onDelete: (planId: string, isEmpty: boolean) => Promise<void>
  onDismiss: () => void
  onMakePrimary: (planId: string) => Promise<void>
  plan: MembershipPlanRecord | undefined
  visible: boolean
}

/** The menu of a plan, for leaders. */
export function PlanMenu({onDelete, onDismiss, onMakePrimary, plan, visible}: PlanMenuProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {goToSupportChat} = useZorviSupportChat()
  const {id: planId = '', name, primary, userVisible} = plan ?? {}
  const {hasMembers, isKnown} = useHasMembers(planId)
  const isLastVisiblePlan = useIsLastVisiblePlan(planId)
  const {canCopy, copyLink} = usePlanInvite(planId)

  useEffect(() => {
    if (!planId) return
    void WarmUpFunction('stripe-deleteMembershipTier', logger)
    void WarmUpFunction('stripe-updateMembershipTier', logger)
  }, [logger, planId])

  const lastPlanKey = isLastVisiblePlan ? 'memberships:membershipTierRequired' : undefined
  const cannotDeleteKey = hasMembers ? 'memberships:cannotDeleteReason' : lastPlanKey
  const log = (type: string, fields: {planId?: string; tierId?: string}) =>
    logger.logEvent(AnalyticsEvent.MEMBERSHIP_TIER_MENU_ACTION, {...fields, type})

  return (
    <ZorviListMenu
      items={[
        {
          Icon: Copy,
          disabled: !canCopy,
          label: t('memberships:copyInviteLink'),
          onPress: () => {
            log('copy-link', {tierId: planId})
            void copyLink()
          },
          testID: 'copy-invite-link',
        },
        {
          Icon: Star,
          hidden: primary || !userVisible,
          label: t('memberships:makePrimary'),
          onPress: () => {
            log('toggle-primary', {planId})
            void onMakePrimary(planId)
          },
          testID: 'tier-menu-option-primary',
        },
        {
          Icon: Users,
          label: t('memberships:viewMembers'),
          onPress: () => {
            log('view-members', {tierId: planId})
            navigation.goToGroupAdmin_PaidMembership_PlanMembers({planId})
          },
          testID: 'view-membership-tier-button',
        },
        {
          Icon: Pencil,
          label: t('shared:edit'),
          onPress: () => navigation.goToGroupAdmin_EditMembershipTier(planId),
          testID: TestId.MembershipTierAdmin_Edit,
        },
        {
          Icon: Trash,
          color: NewPalette.error.base,
          disabled: !isKnown || hasMembers || isLastVisiblePlan,
          label: t('shared:delete'),
          onPress: () => {
            log('delete', {tierId: planId})
            void onDelete(planId, isKnown && !hasMembers)
          },
          subLabel: cannotDeleteKey && t(cannotDeleteKey),
          testID: TestId.MembershipTierAdmin_Delete,
        },
        {
          Icon: CircleQuestionMark,
          label: t('userSettings:contactSupport'),
          onPress: () => {
            log('zorvi-support', {planId})
            goToSupportChat()
          },
          testID: 'zorvi-support-membership-tier-button',
        },
      ]}
      onDismiss={onDismiss}
      title={name || t('memberships:unknown')}
      visible={visible}
    />
  )
}

/** Includes members who switch to the plan with their next billing period. */
const useHasMembers = (planId: string) => {
  const isKnown = usePlanHolders()
  const userIds = useSelector(selectActiveGroupAllMembershipPlanUserIds).get(planId)
  const subscriptions = useSelector(selectActiveGroupSubscriptions)
  const isNextPlan = Object.values(subscriptions).some(
    subscription => !subscription.cancelAtPeriodEnd && isMovingTo(planId, subscription),
  )
  return {hasMembers: Boolean(userIds?.size) || isNextPlan, isKnown}
}

/** The last visible plan can't be deleted while membership is required. */
const useIsLastVisiblePlan = (planId: string) => {
  const {active, membershipType} = useSelector(selectActiveGroupPaidMembershipSettings) ?? {}
  const visiblePlans = useSelector(selectActiveGroupActiveMembershipPlansForAmin).filter(
    ({userVisible}) => userVisible,
  )
  const isOnly = visiblePlans.length === 1 && visiblePlans[0]?.id === planId
  return active === true && membershipType === 'required' && isOnly
}

/** Creates an invite link for the plan each time the menu opens. */
const usePlanInvite = (membershipTierId: string) => {
  const {t} = useTranslation()
  const copyText = useCopyText()
  const showSnackbar = useShowSnackbar()
  const {communityProfile} = use(CommunityContext)
  const {generateLink, inviteLink, saveInvite} = usePersonalInviteLink({
    communityProfile,
    membershipTierId,
    source: 'membershipTiers',
  })
  const generate = useEffectEvent(() => {
    // The menu item stays disabled without a link. generateLink logs the error.
    generateLink().catch(() => undefined)
  })
  useEffect(() => {
    if (membershipTierId) generate()
  }, [membershipTierId])
  return {
    canCopy: membershipTierId !== '' && inviteLink !== '',
    copyLink: async () => {
      if (await copyText(saveInvite('copy'))) showSnackbar({text: t('shared:linkCopied')})
    },
  }
}
