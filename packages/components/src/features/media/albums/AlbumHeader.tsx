import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {useDarkScreen} from '@/ui/layout/useDarkScreen'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** An album's name and a line of details, in light text on the dark screen. */
export function AlbumHeader({name, note, right}: {name: string; note: string; right: ReactNode}) {
  useDarkScreen()
  return (
    <MobileHeader
      center={
        <View style={styles.texts}>
          <ZorviTypography
            color={NewPalette.white}
            maxFontSizeMultiplier={1.4}
            numberOfLines={1}
            role="heading"
            variant="body1-semibold"
          >
            {name}
          </ZorviTypography>
          <ZorviTypography
            color={NewPalette.white}
            maxFontSizeMultiplier={1.4}
            numberOfLines={1}
            variant="body2-regular"
          >
            {note}
          </ZorviTypography>
        </View>
      }
      left={<BackButton color={NewPalette.white} size={34} />}
      maxWidth="100%"
      right={right}
    />
  )
}

const styles = StyleSheet.create({texts: {alignItems: 'center', paddingHorizontal: 8}})
