import {type ReactNode, useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {SafeAreaInsetsContext, useSafeAreaInsets} from 'react-native-safe-area-context'

/** A phone that is held sideways has its buttons, or its camera, at the sides of the screen. */
export function BetweenSides({children}: {children: ReactNode}) {
  const {bottom, left, right, top} = useSafeAreaInsets()
  const insetsInside = useMemo(() => ({bottom, left: 0, right: 0, top}), [bottom, top])
  return (
    <View style={[styles.area, {paddingLeft: left, paddingRight: right}]}>
      <SafeAreaInsetsContext value={insetsInside}>{children}</SafeAreaInsetsContext>
    </View>
  )
}

const styles = StyleSheet.create({area: {flex: 1}})
