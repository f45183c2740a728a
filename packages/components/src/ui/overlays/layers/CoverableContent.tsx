import {type ReactNode, useState} from 'react'
import {Platform, type StyleProp, View, type ViewStyle} from 'react-native'
import {SheetCountContext} from './openOverlays'

type CoverableContentProps = {children: ReactNode; style: StyleProp<ViewStyle>}

/**
 * The content of a modal. While a sheet inside the modal is open, hides the content from screen readers. In
 * browsers, `FocusTrap` does that.
 */
export function CoverableContent({children, style}: CoverableContentProps) {
  const [openSheets, setOpenSheets] = useState(0)
  return (
    <SheetCountContext value={setOpenSheets}>
      <View aria-hidden={Platform.OS !== 'web' && openSheets > 0} collapsable={false} style={style}>
        {children}
      </View>
    </SheetCountContext>
  )
}
