import {useContext, useEffect, useEffectEvent} from 'react'
import {BackHandler, Platform} from 'react-native'
import {ScreenInViewContext} from './layers/screenInView'

/**
 * While enabled, Android's back button calls `onBack`, and no handler behind runs. While another screen
 * covers the surrounding one, which also hides its modals, the handler only keeps its place: the newest one
 * runs first.
 */
export const useHardwareBack = (isOn: boolean, onBack: () => void) => {
  const isInView = useContext(ScreenInViewContext)
  const handleBack = useEffectEvent(() => {
    if (isInView) onBack()
    return isInView
  })
  useEffect(() => {
    if (!isOn || Platform.OS === 'web') return undefined
    const subscription = BackHandler.addEventListener('hardwareBackPress', () => handleBack())
    return () => subscription.remove()
  }, [isOn])
}
