import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import PortalHost from 'react-native-paper/lib/module/components/Portal/PortalHost'
import {ModalLayer} from './modalLayers'
import {useHasOverlayInFront} from './openOverlays'

/** Renders all overlays above the screens. */
export const OverlayHost = ({children}: {children: ReactNode}) => (
  <PortalHost>
    {/* The lowest layer: on Android, a form's modal may be hidden when its question opens. */}
    <ModalLayer />
    <Screens>{children}</Screens>
  </PortalHost>
)

/** While an overlay is in front, hides the screens from screen readers. */
function Screens({children}: {children: ReactNode}) {
  return (
    <View aria-hidden={useHasOverlayInFront()} collapsable={false} style={styles.screens}>
      {children}
    </View>
  )
}

const styles = StyleSheet.create({screens: {flex: 1}})
