/*
 * Shows a fixed heading and explanation in the middle, with a button that goes back in the
 * navigation. Only the text colour can be chosen; it applies to the heading and the body but not
 * to the button.
 */
import {StyleSheet, View} from 'react-native'
import {useZorviNavigation} from '../../../model/navigation/useZorviNavigation'
import {useTranslation} from '../../../translations/useTranslation'
import {NewZorviButton} from '../../buttons/NewZorviButton'
import {NewPalette} from '../../look/palette'
import {StyleConstants} from '../../look/styleConstants'
import {ViewStyles} from '../../look/viewStyles'
import {balancedLines} from '../../text/balancedLines'
import {ZorviTypography} from '../../text/ZorviTypography'

/** Stands where something has been deleted since. */
export function GoneNote({color = NewPalette.fg}: {color?: string}) {
  // Going back needs a navigation from the surrounding context, so the note belongs inside a
  // screen and not above the navigator.
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={styles.note}>
      <ZorviTypography align="center" color={color} role="heading" variant="title1-semibold">
        {t('shared:noLongerThere')}
      </ZorviTypography>
      <ZorviTypography align="center" color={color} style={balancedLines}>
        {t('shared:noLongerThereBody')}
      </ZorviTypography>
      <NewZorviButton label={t('shared:back')} onPress={() => navigation.goBack()} size="medium" />
    </View>
  )
}

const styles = StyleSheet.create({
  note: {...ViewStyles.Centered, gap: StyleConstants.SPACING, padding: 2 * StyleConstants.SPACING},
})
