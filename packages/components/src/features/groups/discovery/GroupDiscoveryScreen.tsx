import {useEffect} from 'react'
import {Platform} from 'react-native'
import {useSelector} from 'react-redux'
import {KeyboardAvoidingView} from '../../../ui/layout/keyboardViews'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {IncrementUserImpression} from '../../analytics/counters'
import {selectActiveUserId} from '../../auth/authSelectors'
import {useAppDispatch} from '../../store/useAppDispatch'
import {GroupDiscoveryFeed} from './GroupDiscoveryFeed'

/** A visit counts as it begins and as it ends: what came meanwhile has been seen. */
const useVisitCount = () => {
  const dispatch = useAppDispatch()
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  useEffect(() => {
    if (!isSignedIn) return undefined
    const count = () => void dispatch(IncrementUserImpression('GroupDiscoveryScreen'))
    count()
    return count
  }, [dispatch, isSignedIn])
}

export function GroupDiscoveryScreen() {
  useVisitCount()
  return (
    <KeyboardAvoidingView
      behavior={Platform.OS === 'ios' ? 'padding' : undefined}
      style={SharedStyles.screenContainer}
    >
      <GroupDiscoveryFeed />
    </KeyboardAvoidingView>
  )
}
