import {useEffect, useEffectEvent} from 'react'
import {BackHandler, Platform} from 'react-native'

/** While on, the phone's back button does this and nothing behind hears of it. */
export const useHardwareBack = (isOn: boolean, onBack: () => void) => {
  const handleBack = useEffectEvent(() => {
    onBack()
    return true
  })
  useEffect(() => {
    if (!isOn || Platform.OS === 'web') return undefined
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => handleBack())
    return () => subscription.remove()
  }, [isOn])
}
