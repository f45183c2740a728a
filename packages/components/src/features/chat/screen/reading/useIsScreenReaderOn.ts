import {useEffect, useState} from 'react'
import {AccessibilityInfo, Platform} from 'react-native'

/** Whether VoiceOver or TalkBack is on. Browsers don't expose this. */
export const useIsScreenReaderOn = () => {
  const [isScreenReaderOn, setIsScreenReaderOn] = useState(false)
  useEffect(() => {
    if (Platform.OS === 'web') return undefined
    const subscription = AccessibilityInfo.addEventListener(
      'screenReaderChanged',
      setIsScreenReaderOn,
    )
    AccessibilityInfo.isScreenReaderEnabled().then(setIsScreenReaderOn, () => undefined)
    return () => subscription.remove()
  }, [])
  return isScreenReaderOn
}
