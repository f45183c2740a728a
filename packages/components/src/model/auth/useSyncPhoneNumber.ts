import {useEffect, useEffectEvent} from 'react'
import {useSelector} from 'react-redux'
import {currentUser, reload} from '@/model/data/firebaseClients'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {UpdateAuthProvider} from './authActions'
import {selectAuthPhoneNumber} from './authSelectors'
import {pickAuthProvider} from './pickAuthProvider'
import {selectUserSettings, selectUserSettingsFetched} from './settings/userSettingsSelectors'

/**
 * Loads a phone number that the user has verified on another device. The Firebase client here only
 * sees it after a reload, and the app would otherwise ask for a number again.
 */
export const useSyncPhoneNumber = () => {
  const dispatch = useAppDispatch()
  const areSettingsLoaded = useSelector(selectUserSettingsFetched)
  const knownNumber = useSelector(selectAuthPhoneNumber)
  const {phoneNumber = ''} = useSelector(selectUserSettings)

  const reloadPhoneNumber = useEffectEvent(async () => {
    const previousUser = currentUser()
    if (!previousUser || !phoneNumber || phoneNumber === knownNumber) return
    await reload(previousUser)
    const user = currentUser()
    if (user?.uid !== previousUser.uid) return
    dispatch(
      UpdateAuthProvider({
        authEmail: user.email ?? '',
        authPhoneNumber: user.phoneNumber ?? '',
        authProvider: pickAuthProvider(user.providerData),
      }),
    )
  })
  useEffect(() => {
    // If this fails, for example offline, the next app start retries.
    if (areSettingsLoaded) reloadPhoneNumber().catch(() => undefined)
  }, [areSettingsLoaded, phoneNumber])
}
