import MapPin from 'lucide-react-native/icons/map-pin'
import X from 'lucide-react-native/icons/x'
import {useEffect} from 'react'
import {StyleSheet, View} from 'react-native'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {useTranslation} from '@/translations/useTranslation'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import type {PickedLocation} from '@/ui/location/LocationFirebase'
import {LocationSelector} from '@/ui/location/LocationSelector'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {searchBoxStyles} from './searchBoxStyles'

type LocationButtonProps = {
  location: PickedLocation | null
  onPick: (location: PickedLocation | null) => void
}

const colorOf = (location: PickedLocation | null) => {
  if (!location) return NewPalette.grey[500]
  return location.isDeviceLocation ? NewPalette.secondary.base : NewPalette.grey[950]
}

export function LocationButton({location, onPick}: LocationButtonProps) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  useEffect(() => void WarmUpFunction('groupDiscovery-fetchGroupsByLocation', logger), [logger])
  const placeholder = t('groupDiscovery:searchByLocation')
  const color = colorOf(location)
  return (
    <View style={[searchBoxStyles.box, styles.box]}>
      <LocationSelector
        enableCurrentLocation
        placeholder={placeholder}
        renderButton={
          <View style={searchBoxStyles.content}>
            <MapPin color={color} size={16} />
            <ZorviTypography
              color={color}
              maxFontSizeMultiplier={1.4}
              numberOfLines={1}
              style={searchBoxStyles.label}
            >
              {location?.label ?? placeholder}
            </ZorviTypography>
          </View>
        }
        setLocation={onPick}
      />
      {location && (
        <SimpleIconButton
          Icon={X}
          accessibilityLabel={t('shared:close')}
          hitSlop={0}
          onPress={() => onPick(null)}
          size={16}
          style={styles.clear}
        />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  box: {flexBasis: 200, flexGrow: 1000, flexShrink: 1},
  clear: {height: 48, width: 48},
})
