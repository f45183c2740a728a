import {useRoute} from '@react-navigation/native'
import {View} from 'react-native'
import {PaywallVisibilityContextProvider} from '@/features/payments/paywall/PaywallVisibilityContext'
import type {RouteOf} from '@/model/navigation/screenTable'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {PersonalInvitation} from './PersonalInvitation'

export function PersonalInvitationScreen() {
  const {params} = useRoute<RouteOf<'PersonalInvitationScreen'>>()
  const {communityId = '', inviteId = ''} = params ?? {}
  return (
    <PaywallVisibilityContextProvider>
      <View style={SharedStyles.screenContainer}>
        <PersonalInvitation fallbackCommunityId={communityId} inviteId={inviteId} key={inviteId} />
      </View>
    </PaywallVisibilityContextProvider>
  )
}
