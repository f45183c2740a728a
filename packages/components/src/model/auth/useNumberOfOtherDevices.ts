import {useEffect, useEffectEvent} from 'react'
import {useSelector} from 'react-redux'
import {currentUser, reload} from '@/model/data/firebaseClients'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {UpdateAuthProvider} from './authActions'
import {selectAuthPhoneNumber} from './authSelectors'
import {pickAuthProvider} from './pickAuthProvider'
import {selectUserSettings, selectUserSettingsFetched} from './settings/userSettingsSelectors'

/**
 * People add a number on one device and go on with another. The client there learns of it only when it
 * asks, and the app would want a number that it has.
 */
export const useNumberOfOtherDevices = () => {
  const dispatch = useAppDispatch()
  const areSettingsThere = useSelector(selectUserSettingsFetched)
  const knownNumber = useSelector(selectAuthPhoneNumber)
  const {phoneNumber = ''} = useSelector(selectUserSettings)

  const askClient = useEffectEvent(async () => {
    const asked = currentUser()
    if (!asked || !phoneNumber || phoneNumber === knownNumber) return
    await reload(asked)
    const user = currentUser()
    if (user?.uid !== asked.uid) return
    dispatch(
      UpdateAuthProvider({
        authEmail: user.email ?? '',
        authPhoneNumber: user.phoneNumber ?? '',
        authProvider: pickAuthProvider(user.providerData),
      }),
    )
  })
  useEffect(() => {
    // Offline it is asked at the next start.
    if (areSettingsThere) askClient().catch(() => undefined)
  }, [areSettingsThere, phoneNumber])
}
