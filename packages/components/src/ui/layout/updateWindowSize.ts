import {AppState, Dimensions, type LayoutChangeEvent, Platform} from 'react-native'
import {onReturnToApp} from '@/model/device/onReturnToApp'

let stopWaiting = () => {}

/**
 * The `onLayout` of views that fill the window. On iOS, React Native looks for the window before there is one,
 * and isn't notified when the device is turned or the window of an iPad is resized.
 */
export const updateWindowSize =
  Platform.OS === 'ios'
    ? ({nativeEvent}: LayoutChangeEvent) => {
        const {height, width} = nativeEvent.layout
        const update = () => {
          stopWaiting()
          const window = Dimensions.get('window')
          if (window.height === height && window.width === width) return
          Dimensions.set({screen: Dimensions.get('screen'), window: {...window, height, width}})
        }
        stopWaiting()
        // When the user leaves the app, iPads lay it out in both orientations, for pictures of it.
        if (AppState.currentState === 'background') stopWaiting = onReturnToApp(update)
        else update()
      }
    : undefined
