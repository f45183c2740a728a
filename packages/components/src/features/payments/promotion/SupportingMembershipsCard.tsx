import {useState} from 'react'
import {StyleSheet} from 'react-native'
import {useSelector} from 'react-redux'
import {CreateAccountModal} from '@/features/auth/login/CreateAccountModal'
import type {LoginEvent} from '@/features/auth/login/LoginHeader'
import {PrimaryMembershipBadge} from '@/features/members/badges/PrimaryMembershipBadge'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {
  type CommunitiesRootState,
  selectAllCommunityProfiles,
} from '@/model/groups/communitiesSelectors'
import {CommunityProfileUtils} from '@/model/payments/CommunityProfileUtils'
import {useTranslation} from '@/translations/useTranslation'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {ZorviTextListItem} from '@/ui/lists/ZorviTextListItem'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import {TestId} from '@/ui/testIds/TestId'
import {PaywallContextualMenu} from '../paywall/PaywallContextualMenu'
import {PaywallVisibilityContextProvider} from '../paywall/PaywallVisibilityContext'
import {useActiveUserPaidMembershipStatus} from '../paywall/useActiveUserPaidMembershipStatus'
import {SupportingMembershipsMenu} from './SupportingMembershipsMenu'

export const SupportingMembershipsCardUiState = {
  IDLE: 0,
  LOGIN_ACCOUNT: 1,
  SIGNUP_MEMBERSHIP: 2,
} as const

type SupportingMembershipsCardProps = {
  communityId: string
  context: 'eventDetails' | 'groupSettings'
  /** the event whose page shows the card */
  event?: LoginEvent
  /** the signed-in user */
  userId?: string
}

const {IDLE, LOGIN_ACCOUNT, SIGNUP_MEMBERSHIP} = SupportingMembershipsCardUiState

/** Offers a membership to users who can get one. Visitors create an account first. */
export function SupportingMembershipsCard(props: SupportingMembershipsCardProps) {
  const communityProfile = useSelector(
    (state: CommunitiesRootState) => selectAllCommunityProfiles(state)[props.communityId],
  )
  const {canUpgradeMembership} = useActiveUserPaidMembershipStatus({communityProfile})
  // Stays mounted after a purchase, for the success message.
  const isNeeded = useHasOpened(canUpgradeMembership)
  return isNeeded ? (
    <PaywallVisibilityContextProvider>
      <Offer
        {...props}
        isOpen={canUpgradeMembership}
        isSupporting={CommunityProfileUtils.HasSupportingMembership(communityProfile)}
      />
    </PaywallVisibilityContextProvider>
  ) : null
}

function Offer({
  communityId,
  context,
  event,
  isOpen,
  isSupporting,
  userId,
}: SupportingMembershipsCardProps & {isOpen: boolean; isSupporting: boolean}) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const [uiState, setUiState] = useState<number>(IDLE)
  const member = t(isSupporting ? 'supportingMemberships:supportingMember' : 'groupSettings:member')
  return (
    <>
      {isOpen && (
        <ZorviCard style={styles.card} testID={TestId.SupportingMembershipCard}>
          <ZorviTextListItem
            LeftElement={<PrimaryMembershipBadge communityId={communityId} context={context} />}
            description={t('groupSettings:signUpToBecomeMembership', {member})}
            onPress={() => {
              const isKnown = userId || context === 'groupSettings'
              setUiState(isKnown ? SIGNUP_MEMBERSHIP : LOGIN_ACCOUNT)
              logger.logEvent(AnalyticsEvent.SupportingMembership_Card_Pressed, {context})
            }}
            testID={TestId.GroupSettings_StartMembership}
            title={t('groupSettings:joinMembership')}
          />
        </ZorviCard>
      )}
      <SupportingMembershipsMenu
        communityId={communityId}
        onDismissCard={() => setUiState(IDLE)}
        disableAutoOpen
        visible={isOpen && uiState === SIGNUP_MEMBERSHIP}
      />
      <CreateAccountModal
        context="publicEvent"
        event={event}
        onDismiss={() => setUiState(IDLE)}
        onSuccess={() => setUiState(SIGNUP_MEMBERSHIP)}
        visible={uiState === LOGIN_ACCOUNT}
      />
      <PaywallContextualMenu communityId={communityId} onDismiss={() => setUiState(IDLE)} />
    </>
  )
}

const styles = StyleSheet.create({card: {padding: StyleConstants.SPACING}})
