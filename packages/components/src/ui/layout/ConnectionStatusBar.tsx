import {addEventListener} from '@react-native-community/netinfo'
import WifiOff from 'lucide-react-native/icons/wifi-off'
import {useEffect, useState} from 'react'
import {NewPalette} from '../look/palette'
import {useTranslation} from '../../translations/useTranslation'
import {GrowingBanner} from './GrowingBanner'

/** Tells that the device is offline, for as long as it is. */
export function ConnectionStatusBar() {
  const {t} = useTranslation()
  const [isConnected, setIsConnected] = useState(true)
  useEffect(() => addEventListener(state => setIsConnected(state.isConnected ?? false)), [])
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
