/*
 * Feeds the connection state into a `GrowingBanner`, which stays rendered while online so that it
 * can animate both ways. `useIsConnected` starts as true, so no banner appears before the state is
 * known.
 */
import WifiOff from 'lucide-react-native/icons/wifi-off'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {GrowingBanner} from './GrowingBanner'
import {useIsConnected} from './useIsConnected'

/** Shows while the device is offline. */
export function ConnectionStatusBar() {
  const {t} = useTranslation()
  const isConnected = useIsConnected()
  return (
    <GrowingBanner
      Icon={WifiOff}
      backgroundColor={NewPalette.fg}
      color={NewPalette.bg}
      isVisible={!isConnected}
      text={t('userSettings:noConnection')}
    />
  )
}
