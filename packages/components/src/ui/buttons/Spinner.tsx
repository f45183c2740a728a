import {ActivityIndicator, type ActivityIndicatorProps} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'

export function Spinner({color = NewPalette.fg, ...indicatorProps}: ActivityIndicatorProps) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const {t} = useTranslation()
  return (
    <ActivityIndicator
      accessibilityLabel={t('shared:loading')}
      {...indicatorProps}
      animating={!ANIMATIONS_DISABLED}
      color={color}
    />
  )
}
