import {use, useEffect, useRef} from 'react'
import {type HostInstance, StyleSheet, View} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {liveRegion} from '@/ui/announcements/liveRegion'
import {useAnnouncement} from '@/ui/announcements/useAnnouncement'
import {MaterialIcon} from '@/ui/icons/MaterialIcon'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ScrollToErrorContext} from './ScrollToErrorContext'

type ErrorMessageProps = {
  /** For a message at the end of a form, which small phones don't show. */
  isScrolledTo?: boolean
  text?: string
}

export function ErrorMessage({isScrolledTo = false, text}: ErrorMessageProps) {
  const {t} = useTranslation()
  const message = text ?? t('shared:somethingWentWrong')
  useAnnouncement(message)
  const scrollTo = use(ScrollToErrorContext)
  const view = useRef<HostInstance>(null)
  useEffect(() => {
    if (isScrolledTo && view.current) scrollTo(view.current, false)
  }, [isScrolledTo, message, scrollTo])
  return (
    <View ref={view} style={[ViewStyles.Row, styles.row]}>
      <MaterialIcon
        color={NewPalette.error.base}
        name="alert-circle"
        size={24}
        style={styles.icon}
      />
      <ZorviTypography {...liveRegion} color={NewPalette.error.base} style={styles.text}>
        {message}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  icon: {marginRight: 4},
  // On iOS and Android, a centred row would grow wider than its parent.
  row: {maxWidth: '100%'},
  text: {flexShrink: 1},
})
