/*
 * Fills the place of missing content with a centred heading, an explanation and a button that
 * leaves the page. The texts arrive as translation keys and are translated here, so callers pass
 * keys and not finished sentences.
 */
import {StyleSheet, View} from 'react-native'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {balancedLines} from '@/ui/text/balancedLines'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/**
 * Each prop has its own default, so a caller that sets only `title` still gets the standard body
 * about content that is no longer there.
 */
type DeletedNoteProps = {body?: TextKey; color?: string; title?: TextKey}

/** Replaces content that has been deleted. Other reasons can be given by `title` and `body`. */
export function DeletedNote({
  body = 'shared:noLongerThereBody',
  color = NewPalette.fg,
  title = 'shared:noLongerThere',
}: DeletedNoteProps) {
  const navigation = useZorviNavigation()
  const {t} = useTranslation()
  return (
    <View style={styles.note}>
      <ZorviTypography align="center" color={color} role="heading" variant="title1-semibold">
        {t(title)}
      </ZorviTypography>
      <ZorviTypography align="center" color={color} style={balancedLines}>
        {t(body)}
      </ZorviTypography>
      <NewZorviButton label={t('shared:back')} onPress={() => navigation.goBack()} size="medium" />
    </View>
  )
}

/**
 * The gap separates the three children, which need no margins of their own.
 */
const styles = StyleSheet.create({
  note: {...ViewStyles.Centered, gap: StyleConstants.SPACING, padding: 2 * StyleConstants.SPACING},
})
