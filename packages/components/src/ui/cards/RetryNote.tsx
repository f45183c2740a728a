import {NewZorviButton} from '../buttons/NewZorviButton'
import {StyleSheet, View} from 'react-native'
import {NewPalette} from '../look/palette'
import {StyleConstants} from '../look/styleConstants'
import {ZorviTypography} from '../text/ZorviTypography'
import {useTranslation} from '../translations/useTranslation'

/** Stands in the place of what could not be loaded, and loads it again. */
export function RetryNote({onRetry}: {onRetry: () => unknown}) {
  const {t} = useTranslation()
  return (
    <View role="alert" style={styles.note}>
      <ZorviTypography align="center" variant="body1-medium">
        {t('shared:genericErrorShort')}
      </ZorviTypography>
      <ZorviTypography align="center" color={NewPalette.grey[500]} variant="body2-regular">
        {t('shared:errorCheckInternetConnection')}
      </ZorviTypography>
      <NewZorviButton
        label={t('shared:retry')}
        mode="outlined"
        onPress={() => void onRetry()}
        size="medium"
        style={styles.button}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  button: {marginTop: StyleConstants.SPACING / 2},
  note: {
    alignItems: 'center',
    gap: StyleConstants.SPACING / 2,
    padding: StyleConstants.SPACING * 2,
  },
})
