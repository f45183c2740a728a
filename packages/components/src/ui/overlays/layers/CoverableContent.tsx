import {type ReactNode, useState} from 'react'
import {Platform, type StyleProp, View, type ViewStyle} from 'react-native'
import {CountSheetsContext} from './openWindows'

type CoverableContentProps = {children: ReactNode; style: StyleProp<ViewStyle>}

/**
 * What a window shows. A screen reader would go on from a sheet in the same window to the buttons that
 * it covers; browsers are told so by the sheet itself.
 */
export function CoverableContent({children, style}: CoverableContentProps) {
  const [openSheets, setOpenSheets] = useState(0)
  return (
    <CountSheetsContext value={setOpenSheets}>
      <View aria-hidden={Platform.OS !== 'web' && openSheets > 0} collapsable={false} style={style}>
        {children}
      </View>
    </CountSheetsContext>
  )
}
