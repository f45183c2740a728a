import {createContext, type ReactNode, useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {SafeAreaInsetsContext, useSafeAreaInsets} from 'react-native-safe-area-context'

/** Gives the sides another colour than the page's; undefined gives them back. */
export const PaintSidesContext = createContext<(color?: string) => void>(() => undefined)

/** A phone that is held sideways has its buttons, or its camera, at the sides of the screen. */
export function BetweenSides({children}: {children: ReactNode}) {
  const {bottom, left, right, top} = useSafeAreaInsets()
  const [color, setColor] = useState<string>()
  const insetsInside = useMemo(() => ({bottom, left: 0, right: 0, top}), [bottom, top])
  return (
    <View style={[styles.area, {backgroundColor: color, paddingLeft: left, paddingRight: right}]}>
      <PaintSidesContext value={setColor}>
        <SafeAreaInsetsContext value={insetsInside}>{children}</SafeAreaInsetsContext>
      </PaintSidesContext>
    </View>
  )
}

const styles = StyleSheet.create({area: {flex: 1}})
