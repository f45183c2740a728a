import {useQueryClient} from '@tanstack/react-query'
import {useEffect} from 'react'
import {Platform} from 'react-native'
import {useSelector} from 'react-redux'
import {useVisitCount} from '@/model/analytics/useVisitCount'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {InvalidateDiscoveryFeed} from '@/model/groups/discovery/useDiscoveryFeedQuery'
import {selectInAppBadges} from '@/model/store/uiSelectors'
import {KeyboardAvoidingView} from '@/ui/keyboard/keyboardViews'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {GroupDiscoveryFeed} from './GroupDiscoveryFeed'

export function GroupDiscoveryScreen() {
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const {newDiscoveryGroups = 0} = useSelector(selectInAppBadges)
  const queryClient = useQueryClient()
  useVisitCount('GroupDiscoveryScreen', isSignedIn)
  // The cached feed lacks the groups that the badge has just announced.
  useEffect(() => {
    if (newDiscoveryGroups > 0) void InvalidateDiscoveryFeed(queryClient)
  }, [newDiscoveryGroups, queryClient])
  return (
    <KeyboardAvoidingView
      behavior={Platform.OS === 'ios' ? 'padding' : undefined}
      style={SharedStyles.screenContainer}
    >
      <GroupDiscoveryFeed />
    </KeyboardAvoidingView>
  )
}
