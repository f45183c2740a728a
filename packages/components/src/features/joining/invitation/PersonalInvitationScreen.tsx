import {useRoute} from '@react-navigation/native'
import {View} from 'react-native'
import type {RouteOf} from '../../../model/navigation/screenTable'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {PaywallVisibilityContextProvider} from '../../payments/paywall/PaywallVisibilityContext'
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
