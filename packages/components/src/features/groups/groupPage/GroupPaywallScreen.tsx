import {useContext, useEffect, useRef} from 'react'
import {StyleSheet, View} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {PaywallVisibilityContextProvider} from '@/features/payments/paywall/PaywallVisibilityContext'
import {useActiveUserPaidMembershipStatus} from '@/features/payments/paywall/useActiveUserPaidMembershipStatus'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {GroupMembership} from '@/model/groups/join/GroupMembership'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {BackButton} from '@/ui/layout/header/BackButton'
import {CoverFrame} from '@/ui/layout/header/CoverFrame'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {NewPalette} from '@/ui/look/palette'
import {GroupPage} from './GroupPage'
import {headerBackdrop} from './headerBackdrop'

/** Replaces the group's tabs for a member who has to buy a membership first. */
export function GroupPaywallScreen() {
  return (
    <PaywallVisibilityContextProvider>
      <CoverFrame>
        <Paywall />
      </CoverFrame>
    </PaywallVisibilityContextProvider>
  )
}

function Paywall() {
  const navigation = useZorviNavigation()
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const {communityId, communityProfile} = useContext(CommunityContext)
  const {onStartMembership, showPaywall} = useActiveUserPaidMembershipStatus({communityProfile})
  const hasOffered = useRef(false)

  useEffect(() => {
    if (hasOffered.current || !communityId || !showPaywall) return
    hasOffered.current = true
    setTimeout(() => onStartMembership('paywall'), ANIMATIONS_DISABLED ? 0 : 300)
  }, [ANIMATIONS_DISABLED, communityId, onStartMembership, showPaywall])

  return (
    <View style={styles.screen}>
      <MobileHeader
        left={
          <BackButton
            backgroundColor={headerBackdrop}
            color={NewPalette.white}
            onPress={() => navigation.openDrawer()}
            size={32}
          />
        }
        transparent
      />
      <GroupPage communityProfile={communityProfile} groupMembership={GroupMembership.MEMBER} />
    </View>
  )
}

const styles = StyleSheet.create({screen: {flex: 1}})
