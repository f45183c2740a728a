/*
 * Fills the screen with a spinner and a short text, and places a `SlowLoadingNote` below them,
 * which stays empty until loading has taken 4 seconds. The note does its own timing, so this
 * screen holds no state.
 */
import {StyleSheet, Text, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {Spacer} from '../Spacer'
import {SlowLoadingNote} from './SlowLoadingNote'

export function LoadingScreen({darkMode = false}: {darkMode?: boolean}) {
  const {t} = useTranslation()
  // Dark mode swaps the two palette colours. The note isn't told about it and keeps
  // `NewPalette.bg` as its background.
  const [background, color] = darkMode
    ? [NewPalette.fg, NewPalette.bg]
    : [NewPalette.bg, NewPalette.fg]
  return (
    <View style={[styles.screen, {backgroundColor: background}]}>
      <Spinner color={color} size="large" />
      <Spacer />
      <Text style={[TextStyles.body2, {color}]}>{t('shared:hangTight')}</Text>
      <View style={styles.note}>
        <SlowLoadingNote />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  // In dark mode the note is visible as a card; otherwise it blends with the background.
  note: {alignSelf: 'stretch', margin: StyleConstants.SPACING},
  screen: {alignItems: 'center', flex: 1, justifyContent: 'center'},
})
