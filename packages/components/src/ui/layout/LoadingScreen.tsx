import {StyleSheet, Text, View} from 'react-native'
import {Spinner} from '../buttons/Spinner'
import {Spacer} from './Spacer'
import {WaitingNote} from './WaitingNote'
import {NewPalette} from '../look/palette'
import {TextStyles} from '../look/textStyles'
import {useTranslation} from '../../translations/useTranslation'

export function LoadingScreen({darkMode = false}: {darkMode?: boolean}) {
  const {t} = useTranslation()
  const [background, color] = darkMode
    ? [NewPalette.fg, NewPalette.bg]
    : [NewPalette.bg, NewPalette.fg]
  return (
    <View style={[styles.screen, {backgroundColor: background}]}>
      <Spinner color={color} size="large" />
      <Spacer />
      <Text style={[TextStyles.body2, {color}]}>{t('shared:hangTight')}</Text>
      <WaitingNote />
    </View>
  )
}

const styles = StyleSheet.create({
  screen: {alignItems: 'center', flex: 1, justifyContent: 'center'},
})
