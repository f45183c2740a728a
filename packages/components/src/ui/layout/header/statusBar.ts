import {useNavigation} from '@react-navigation/native'
import {useLayoutEffect} from 'react'
import {Platform} from 'react-native'
import {isDarkPalette} from '@/ui/look/palette'

/** On iOS, react-native-screens sets the status bar style per screen and overrides all other settings. */
export const defaultStatusBar =
  Platform.OS === 'ios' ? ({statusBarStyle: isDarkPalette ? 'light' : 'dark'} as const) : {}

/** Light status bar text, for a screen that starts with an image. */
export const useLightStatusBar = (isBright = true) => {
  const navigation = useNavigation()
  useLayoutEffect(() => {
    if (Platform.OS !== 'ios') return
    navigation.setOptions(isBright ? {statusBarStyle: 'light'} : defaultStatusBar)
  }, [isBright, navigation])
}
