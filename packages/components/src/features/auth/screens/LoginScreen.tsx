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
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {DeveloperSettingsModal} from '@/features/account/settings/DeveloperSettingsModal'
import {UpdateInitialUserInfo} from '@/model/auth/authActions'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {
  selectActiveUserCreationTimestamp,
  selectLastActiveCommunityId,
  selectUserSettingsFetched,
  type UserSettingsRootState,
} from '@/model/auth/settings/userSettingsSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {useHardwareBack} from '@/ui/overlays/useHardwareBack'
import {TestId} from '@/ui/testIds/TestId'
import {LoginAndRegistrationForm} from '../login/LoginAndRegistrationForm'

const leaveDelay = 1000

export function LoginScreen() {
  const dispatch = useAppDispatch()
  const store = useStore<UserSettingsRootState>()
  const {E2E_TEST_MODE} = useZorviConfig()
  const {goToDeepLink, goToHome} = useZorviNavigation()
  const navigation = useNavigation<NavigationProp<ParamListBase>>()
  const {params} = useRoute<RouteOf<'LoginScreen'>>()
  const {email, mode = 'registration', redirect} = params ?? {}
  const isFocused = useIsFocused()
  const areSettingsLoaded = useSelector(selectUserSettingsFetched)
  const isSignedIn = useSelector(selectActiveUserId) !== ''
  const isSetUp = useSelector(selectActiveUserCreationTimestamp) > 0
  // A signed-in user can reach this screen by going back. There is no form to fill in then.
  const [wasSignedIn] = useState(isSignedIn)
  const [isComplete, setIsComplete] = useState(wasSignedIn)
  // After signing in in another browser tab, the user doesn't complete the form here.
  const hasSignedIn = isComplete || (isSignedIn && isSetUp)
  const isReadyToLeave = hasSignedIn && areSettingsLoaded && isFocused

  useEffect(() => {
    if (email) dispatch(UpdateInitialUserInfo({email}))
  }, [dispatch, email])

  const leaveScreen = useEffectEvent(() => {
    const communityId = selectLastActiveCommunityId(store.getState())
    if (redirect) goToDeepLink(redirect)
    else if (communityId) {
      dispatch(ActiveCommunityChanged(communityId))
      goToHome()
    } else navigation.dispatch(StackActions.replace('IntroductionScreen'))
  })
  useEffect(() => {
    if (!isReadyToLeave) return undefined
    const timer = setTimeout(() => leaveScreen(), wasSignedIn ? 0 : leaveDelay)
    return () => clearTimeout(timer)
  }, [wasSignedIn, isReadyToLeave])

  useHardwareBack(isFocused, () => BackHandler.exitApp())

  if (wasSignedIn) return areSettingsLoaded ? null : <LoadingScreen />
  return (
    <View style={SharedStyles.screenContainer}>
      {E2E_TEST_MODE && areSettingsLoaded && <View testID={TestId.TestOnly_Login_Complete} />}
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
