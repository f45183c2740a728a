import {Image, StyleSheet, View} from 'react-native'
import {Portal} from 'react-native-paper'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import splashLogo from '../../assets/splash.png'

/** Covers the whole app and looks like the native splash screen. */
export function ZorviSplash() {
  return (
    <Portal>
      <View style={styles.screen}>
        <Image resizeMode="contain" source={splashLogo} style={styles.logo} />
      </View>
    </Portal>
  )
}

const styles = StyleSheet.create({
  logo: {height: 89, width: 100},
  screen: {
    ...StyleSheet.absoluteFill,
    ...ViewStyles.Centered,
    backgroundColor: NewPalette.primary.base,
  },
})
