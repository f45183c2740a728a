import {useFocusEffect} from '@react-navigation/native'
import {use, useCallback} from 'react'
import {Platform, StatusBar} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {SideColorContext} from './SideInsets'
import {useLightStatusBar} from './header/statusBar'

/** For a screen that is always dark: sets light status bar text and black side insets. */
export const useDarkScreen = () => {
  const setSideColor = use(SideColorContext)
  useLightStatusBar()
  useFocusEffect(
    useCallback(() => {
      setSideColor(NewPalette.black)
      const entry =
        Platform.OS === 'android'
          ? StatusBar.pushStackEntry({barStyle: 'light-content'})
          : undefined
      return () => {
        setSideColor()
        if (entry) StatusBar.popStackEntry(entry)
      }
    }, [setSideColor]),
  )
}
