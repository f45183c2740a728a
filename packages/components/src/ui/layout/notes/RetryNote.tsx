/*
 * Tells why content is missing and offers a retry. The text follows the connection state as well
 * as the props, and changes by itself when the connection drops or returns while the note is
 * shown.
 */
import RotateCw from 'lucide-react-native/icons/rotate-cw'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {liveRegion} from '@/ui/announcements/liveRegion'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {useIsConnected} from './useIsConnected'

type RetryNoteProps = {
  /** Of the text, for dark screens. */
  color?: string
  isBusy?: boolean
  /** Loading takes long, but hasn't failed. */
  isWaiting?: boolean
  /**
   * The result is ignored, so an async function fits as well; progress shows only through
   * `isBusy`.
   */
  onRetry: () => unknown
  style?: StyleProp<ViewStyle>
}

/** Shown when loading has failed, with a retry button. */
export function RetryNote({
  color,
  isBusy = false,
  isWaiting = false,
  onRetry,
  style,
}: RetryNoteProps) {
  const {t} = useTranslation()
  const isConnected = useIsConnected()
  // Being offline takes precedence over both reasons. With `isWaiting` set, the timeout text
  // therefore appears only while connected, and otherwise the one about the missing connection.
  const reason = isWaiting ? t('shared:timeout') : t('shared:genericErrorShort')
  return (
    <View {...liveRegion} role="alert" style={[styles.note, style]}>
      <ZorviTypography align="center" color={color} variant="body1-medium">
        {isConnected ? reason : t('userSettings:noConnection')}
      </ZorviTypography>
      <NewZorviButton
        IconLeft={RotateCw}
        busy={isBusy}
        label={t('shared:retry')}
        mode="outlined"
        onPress={() => void onRetry()}
        size="small"
      />
    </View>
  )
}

const styles = StyleSheet.create({
  note: {
    alignItems: 'center',
    gap: StyleConstants.SPACING,
    padding: 2 * StyleConstants.SPACING,
  },
})
