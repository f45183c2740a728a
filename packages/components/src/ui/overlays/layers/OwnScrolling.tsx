import type {ReactNode} from 'react'
import {VirtualizedListContextResetter} from 'react-native-web/dist/vendor/react-native/VirtualizedList/VirtualizedListContext'

/**
 * Lets lists scroll in a window that was opened from inside another list: to a browser, the window's
 * own lists would lie in that one. Remove once react-native-web's windows do this, as phones' do.
 */
export const OwnScrolling = ({children}: {children: ReactNode}) => (
  <VirtualizedListContextResetter>{children}</VirtualizedListContextResetter>
)
