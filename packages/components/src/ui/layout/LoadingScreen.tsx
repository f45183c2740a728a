import {StyleSheet, View} from 'react-native'
import {Spinner} from '../buttons/Spinner'
import {NewPalette} from '../look/palette'
import {ViewStyles} from '../look/viewStyles'
import {ZorviTypography} from '../text/ZorviTypography'
import {Spacer} from './Spacer'

export function LoadingScreen({darkMode = false}: {darkMode?: boolean}) {
  const [background, foreground] = darkMode
    ? [NewPalette.fg, NewPalette.bg]
    : [NewPalette.bg, NewPalette.fg]
  return (
    <View style={[styles.screen, {backgroundColor: background}]}>
      <Spinner color={foreground} size="large" />
      <Spacer />
      <ZorviTypography color={foreground} variant="body2-regular">
        Hang tight!
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({screen: ViewStyles.Centered})
