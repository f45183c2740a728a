import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import PortalHost from 'react-native-paper/lib/module/components/Portal/PortalHost'
import {useHasOpenWindow} from './openWindows'

/** Where everything appears that is drawn above the screens. */
export const OverlayHost = ({children}: {children: ReactNode}) => (
  <PortalHost>
    <Screens>{children}</Screens>
  </PortalHost>
)

/** A screen reader would go on from an open sheet to the buttons that it covers. */
function Screens({children}: {children: ReactNode}) {
  return (
    <View aria-hidden={useHasOpenWindow()} collapsable={false} style={styles.screens}>
      {children}
    </View>
  )
}

const styles = StyleSheet.create({screens: {flex: 1}})
