import {
  type NavigationProp,
  type ParamListBase,
  StackActions,
  useIsFocused,
  useNavigation,
  useRoute,
} from '@react-navigation/native'
import {useEffect, useEffectEvent, useState} from 'react'
import {BackHandler, StyleSheet, View} from 'react-native'
import {useSelector, useStore} from 'react-redux'
import {useZorviConfig} from '../../../config/ZorviConfigContext'
import {SharedStyles} from '../../../ui/layout/SharedStyles'
import {useHardwareBack} from '../../../ui/overlays/useHardwareBack'
import {TestId} from '../../../ui/testIds/TestId'
import {ActiveCommunityChanged} from '../../groups/groupsActions'
import type {RouteOf} from '../../navigation/screenTable'
import {useZorviNavigation} from '../../navigation/useZorviNavigation'
import {DeveloperSettingsModal} from '../../account/settings/DeveloperSettingsModal'
import {useAppDispatch} from '../../store/useAppDispatch'
import {UpdateInitialUserInfo} from '../authActions'
import {selectActiveUserId} from '../authSelectors'
import {LoginAndRegistrationForm} from '../login/LoginAndRegistrationForm'
import {
  selectActiveUserCreationTimestamp,
  selectLastActiveCommunityId,
  selectUserSettingsFetched,
  type UserSettingsRootState,
} from '../userSettingsSelectors'

const moveDelay = 1000
const leftBehindDelay = 3000

export function LoginScreen() {
  const dispatch = useAppDispatch()
  const store = useStore<UserSettingsRootState>()
  const {E2E_TEST_MODE} = useZorviConfig()
  const {goToDeepLink} = useZorviNavigation()
  const navigation = useNavigation<NavigationProp<ParamListBase>>()
  const {params} = useRoute<RouteOf<'LoginScreen'>>()
  const {email, mode = 'registration', redirect} = params ?? {}
  const isFocused = useIsFocused()
  const areSettingsThere = useSelector(selectUserSettingsFetched)
  const [isComplete, setIsComplete] = useState(false)
  const isReadyToMove = isComplete && areSettingsThere && isFocused
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const isSetUp = useSelector(selectActiveUserCreationTimestamp) > 0
  const isLeftBehind = isSignedIn && areSettingsThere && isSetUp && !isComplete

  useEffect(() => {
    if (email) dispatch(UpdateInitialUserInfo({email}))
  }, [dispatch, email])

  // Whoever signed in from another tab of the browser never finishes the form here.
  useEffect(() => {
    if (!isLeftBehind) return undefined
    const timer = setTimeout(() => setIsComplete(true), leftBehindDelay)
    return () => clearTimeout(timer)
  }, [isLeftBehind])

  const moveOn = useEffectEvent(() => {
    const communityId = selectLastActiveCommunityId(store.getState())
    if (redirect) goToDeepLink(redirect)
    else if (communityId) {
      dispatch(ActiveCommunityChanged(communityId))
      // Home opens on the group that is active by then.
      setTimeout(() => navigation.navigate('Home'), 1)
    } else navigation.dispatch(StackActions.replace('IntroductionScreen'))
  })
  useEffect(() => {
    if (!isReadyToMove) return undefined
    const timer = setTimeout(() => moveOn(), moveDelay)
    return () => clearTimeout(timer)
  }, [isReadyToMove])

  useHardwareBack(isFocused, () => BackHandler.exitApp())

  return (
    <View style={SharedStyles.screenContainer}>
      {E2E_TEST_MODE && areSettingsThere && <View testID={TestId.TestOnly_Login_Complete} />}
      <View style={styles.form}>
        <LoginAndRegistrationForm
          context="welcome"
          mode={mode}
          onComplete={() => setIsComplete(true)}
        />
      </View>
      <DeveloperSettingsModal />
    </View>
  )
}

const styles = StyleSheet.create({form: {flex: 1}})
