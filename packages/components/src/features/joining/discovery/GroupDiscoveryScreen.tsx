import {Platform} from 'react-native'
import {useSelector} from 'react-redux'
import {useVisitCount} from '@/model/analytics/useVisitCount'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {KeyboardAvoidingView} from '@/ui/keyboard/keyboardViews'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {GroupDiscoveryFeed} from './GroupDiscoveryFeed'

export function GroupDiscoveryScreen() {
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  useVisitCount('GroupDiscoveryScreen', isSignedIn)
  return (
    <KeyboardAvoidingView
      behavior={Platform.OS === 'ios' ? 'padding' : undefined}
      style={SharedStyles.screenContainer}
    >
      <GroupDiscoveryFeed />
    </KeyboardAvoidingView>
  )
}
