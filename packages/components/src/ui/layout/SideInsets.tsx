import {createContext, type ReactNode, useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {SafeAreaInsetsContext, useSafeAreaInsets} from 'react-native-safe-area-context'

/** Sets the colour of the side insets; undefined resets it. */
export const SideColorContext = createContext<(color?: string) => void>(() => undefined)

/** Adds the left and right safe areas, for devices in landscape. */
export function SideInsets({children}: {children: ReactNode}) {
  const {bottom, left, right, top} = useSafeAreaInsets()
  const [color, setColor] = useState<string>()
  const insetsInside = useMemo(() => ({bottom, left: 0, right: 0, top}), [bottom, top])
  return (
    <View style={[styles.area, {backgroundColor: color, paddingLeft: left, paddingRight: right}]}>
      <SideColorContext value={setColor}>
        <SafeAreaInsetsContext value={insetsInside}>{children}</SafeAreaInsetsContext>
      </SideColorContext>
    </View>
  )
}

const styles = StyleSheet.create({area: {flex: 1}})
