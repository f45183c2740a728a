import {useEffect, useEffectEvent} from 'react'
import {BackHandler, Platform} from 'react-native'

/** While enabled, Android's back button calls `onBack`, and no handler behind runs. */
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
