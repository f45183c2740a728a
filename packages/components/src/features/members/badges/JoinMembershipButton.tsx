import {useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {PaywallContextualMenu} from '@/features/payments/paywall/PaywallContextualMenu'
import {PaywallVisibilityContextProvider} from '@/features/payments/paywall/PaywallVisibilityContext'
import {useActiveUserPaidMembershipStatus} from '@/features/payments/paywall/useActiveUserPaidMembershipStatus'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {t} from '@/translations/translate'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useHasOpened} from '@/ui/overlays/layers/useHasOpened'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Sells the membership plan that grants the badge. */
export function JoinMembershipButton({canJoinMembership}: {canJoinMembership: boolean}) {
  // Stays mounted once shown: a user who has just bought the plan still sees the thank-you message.
  if (!useHasOpened(canJoinMembership)) return null
  return (
    // Opens the paywall above the badge's modal.
    <PaywallVisibilityContextProvider>
      <MembershipOffer canJoinMembership={canJoinMembership} />
    </PaywallVisibilityContextProvider>
  )
}

function MembershipOffer({canJoinMembership}: {canJoinMembership: boolean}) {
  const {communityId, communityProfile} = useContext(CommunityContext)
  const {onStartMembership} = useActiveUserPaidMembershipStatus({communityProfile})
  if (!communityId) return null
  return (
    <>
      {canJoinMembership && (
        <View style={styles.offer}>
          <NewZorviButton
            label={t('members:joinMembership')}
            onPress={() => onStartMembership('badgeInfo')}
            testID={TestId.BadgeInfoModal_StartMembership}
          />
          <ZorviTypography align="center" variant="body2-regular">
            {t('members:unlockBadge')}
          </ZorviTypography>
        </View>
      )}
      <PaywallContextualMenu communityId={communityId} />
    </>
  )
}

const styles = StyleSheet.create({offer: {gap: 8}})
