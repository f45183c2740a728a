import {useNavigation} from '@react-navigation/native'
import {useLayoutEffect} from 'react'
import {Platform} from 'react-native'
import {isDarkPalette} from '@/ui/look/palette'

/** On iPhones each screen of a stack says so itself, and nothing else is heard while it is open. */
export const usualStatusBar =
  Platform.OS === 'ios' ? ({statusBarStyle: isDarkPalette ? 'light' : 'dark'} as const) : {}

/** Bright letters, for a screen that begins with a picture. */
export const useBrightStatusBar = (isBright = true) => {
  const navigation = useNavigation()
  useLayoutEffect(() => {
    if (Platform.OS !== 'ios') return
    navigation.setOptions(isBright ? {statusBarStyle: 'light'} : usualStatusBar)
  }, [isBright, navigation])
}
