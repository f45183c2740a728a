import {StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {FormError} from './FormError'

/** Shown if the user is signed in, but creating their settings record has failed. */
export function SettingsRetry({isBusy, onRetry}: {isBusy: boolean; onRetry: () => void}) {
  const {t} = useTranslation()
  return (
    <View style={styles.form}>
      {!isBusy && <FormError textKey="shared:errorCheckInternetConnection" />}
      <NewZorviButton busy={isBusy} label={t('shared:continue')} onPress={onRetry} size="large" />
    </View>
  )
}

const styles = StyleSheet.create({form: {alignSelf: 'stretch', gap: StyleConstants.SPACING}})
