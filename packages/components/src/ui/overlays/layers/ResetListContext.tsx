import type {ReactNode} from 'react'
import {VirtualizedListContextResetter} from 'react-native-web/dist/vendor/react-native/VirtualizedList/VirtualizedListContext'

/**
 * Lets lists scroll in a modal that was opened from inside another list: React Native Web would treat them as
 * nested lists. Remove when its Modal resets the context, as on iOS and Android.
 */
export const ResetListContext = ({children}: {children: ReactNode}) => (
  <VirtualizedListContextResetter>{children}</VirtualizedListContextResetter>
)
