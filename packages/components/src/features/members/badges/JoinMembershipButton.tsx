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

/** Offers the membership that brings a badge. */
export function JoinMembershipButton({isOffered}: {isOffered: boolean}) {
  // Whoever has just got the badge is still being thanked.
  if (!useHasOpened(isOffered)) return null
  return (
    // The sheet that sells it opens above that of the badge.
    <PaywallVisibilityContextProvider>
      <MembershipOffer isOffered={isOffered} />
    </PaywallVisibilityContextProvider>
  )
}

function MembershipOffer({isOffered}: {isOffered: boolean}) {
  const {communityId, communityProfile} = useContext(CommunityContext)
  const {onStartMembership} = useActiveUserPaidMembershipStatus({communityProfile})
  if (!communityId) return null
  return (
    <>
      {isOffered && (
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
