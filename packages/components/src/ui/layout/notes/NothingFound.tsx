/*
 * Puts the query into a translated sentence, so that users see what was searched for. The 'status'
 * role lets screen readers announce it without moving the focus.
 */
import {StyleSheet} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** Shown instead of a list when a search has no results. */
export function NothingFound({query}: {query: string}) {
  const {t} = useTranslation()
  return (
    <ZorviTypography align="center" color={NewPalette.grey[950]} role="status" style={styles.note}>
      {t('shared:nothingFound', {query})}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({note: {padding: 2 * StyleConstants.SPACING}})
