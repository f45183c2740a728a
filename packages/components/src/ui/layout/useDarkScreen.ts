import {useFocusEffect} from '@react-navigation/native'
import {use, useCallback} from 'react'
import {Platform, StatusBar} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {PaintSidesContext} from './SideInsets'
import {useBrightStatusBar} from './header/statusBar'

/** For a screen that is always dark: sets light status bar text and black side insets. */
export const useDarkScreen = () => {
  const paintSides = use(PaintSidesContext)
  useBrightStatusBar()
  useFocusEffect(
    useCallback(() => {
      paintSides(NewPalette.black)
      const entry =
        Platform.OS === 'android'
          ? StatusBar.pushStackEntry({barStyle: 'light-content'})
          : undefined
      return () => {
        paintSides()
        if (entry) StatusBar.popStackEntry(entry)
      }
    }, [paintSides]),
  )
}
