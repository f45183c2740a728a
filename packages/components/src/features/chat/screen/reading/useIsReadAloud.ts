import {useEffect, useState} from 'react'
import {AccessibilityInfo, Platform} from 'react-native'

/** Whether a phone's screen reader goes through the screen. A browser never tells. */
export const useIsReadAloud = () => {
  const [isReadAloud, setIsReadAloud] = useState(false)
  useEffect(() => {
    if (Platform.OS === 'web') return undefined
    const subscription = AccessibilityInfo.addEventListener('screenReaderChanged', setIsReadAloud)
    AccessibilityInfo.isScreenReaderEnabled().then(setIsReadAloud, () => undefined)
    return () => subscription.remove()
  }, [])
  return isReadAloud
}
