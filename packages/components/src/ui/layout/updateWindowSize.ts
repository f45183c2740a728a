import {Dimensions, type LayoutChangeEvent, Platform} from 'react-native'

/**
 * The `onLayout` of views that fill the window. On iOS, React Native looks for the window before there is one,
 * and isn't notified when the device is turned or the window of an iPad is resized.
 */
export const updateWindowSize =
  Platform.OS === 'ios'
    ? ({nativeEvent}: LayoutChangeEvent) => {
        const {height, width} = nativeEvent.layout
        const window = Dimensions.get('window')
        if (window.height === height && window.width === width) return
        Dimensions.set({screen: Dimensions.get('screen'), window: {...window, height, width}})
      }
    : undefined
