import {StyleSheet} from 'react-native'
import {StyleConstants} from '../look/styleConstants'
import {ZorviTypography} from '../text/ZorviTypography'
import {useTranslation} from '../../translations/useTranslation'

/** Stands where something has been deleted since. */
export function GoneNote() {
  const {t} = useTranslation()
  return (
    <ZorviTypography align="center" style={styles.note}>
      {t('shared:noLongerThere')}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({note: {padding: 2 * StyleConstants.SPACING}})
