import {type ReactNode, useEffect, useEffectEvent, useRef, useState} from 'react'
import {StyleSheet} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {WarmUpFunction} from '@/model/data/calls/WarmUpFunction'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {ZorviContextualMenu} from '@/ui/overlays/menus/ZorviContextualMenu'
import {useSnackbarDispatch} from '@/ui/overlays/snackbar/SnackbarContext'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {LocationFirebase, type PickedLocation, type PlaceSuggestion} from './LocationFirebase'
import {DevicePlaceId, LocationSearch} from './LocationSearch'
import {useDeviceLocation} from './useDeviceLocation'

type LocationSelectorProps = {
  /** Offers the device's location, and ranks places near it first. */
  enableCurrentLocation?: boolean
  placeholder?: string
  /** Content of the button that opens the search. */
  renderButton?: ReactNode
  setLocation: (location: PickedLocation) => void
  testID?: string
}

/** Waits for the sheet's animation before the system's permission prompt opens. */
const PERMISSION_DELAY_MS = 500

export function LocationSelector({
  enableCurrentLocation = false,
  placeholder,
  renderButton,
  setLocation,
  testID,
}: LocationSelectorProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const [isVisible, setIsVisible] = useState(false)
  const [loadingPlace, setLoadingPlace] = useState('')
  const lastPick = useRef(0)
  const dispatchSnackbar = useSnackbarDispatch()
  const showSnackbar = useShowSnackbar()
  const {
    NoPermissionsAlertComponent,
    checkPermissions,
    deviceLocation,
    getCurrentLocation,
    requestLocationPermissions,
  } = useDeviceLocation(enableCurrentLocation)

  const prepare = useEffectEvent(() => {
    void WarmUpFunction('location-fetchPlaceAutocompletions', logger)
    void WarmUpFunction('location-fetchLocationFromPlaceId', logger)
    if (enableCurrentLocation) void requestLocationPermissions({showAlert: false})
  })
  useEffect(() => {
    if (isVisible) prepare()
  }, [isVisible])

  /** Ignores the response for a place if another one was chosen after it. */
  const pick = async (placeId: string, fetchLocation: () => Promise<PickedLocation>) => {
    lastPick.current += 1
    const ownPick = lastPick.current
    setLoadingPlace(placeId)
    dispatchSnackbar({type: 'clearFailure'})
    try {
      const location = await fetchLocation()
      if (ownPick !== lastPick.current) return
      setLocation(location)
      setIsVisible(false)
    } catch (error) {
      // The sheet stays open, so that the user can retry.
      if (ownPick === lastPick.current) {
        showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
      }
    }
    if (ownPick === lastPick.current) setLoadingPlace('')
  }

  const pickSuggestion = ({label, placeId}: PlaceSuggestion) => {
    logger.logEvent(AnalyticsEvent.LocationSelector_Suggestion, {label, placeId})
    void pick(placeId, async () => ({
      ...(await LocationFirebase.FetchLocationFromPlaceId({logger, placeId})),
      label,
    }))
  }

  const pickCurrentLocation = async () => {
    logger.logEvent(AnalyticsEvent.LocationSelector_CurrentLocation)
    if (!(await checkPermissions())) {
      setTimeout(() => void requestLocationPermissions({showAlert: true}), PERMISSION_DELAY_MS)
      return
    }
    void pick(DevicePlaceId, async () => ({
      ...(await getCurrentLocation()),
      isDeviceLocation: true,
      label: t('location:currentLocation'),
    }))
  }

  return (
    <>
      <FadingPressable
        onPress={() => setIsVisible(true)}
        role="button"
        style={styles.button}
        testID={testID}
      >
        {renderButton}
      </FadingPressable>
      <ZorviContextualMenu
        accessibilityLabel={placeholder}
        contentStyle={styles.sheet}
        onDismiss={() => setIsVisible(false)}
        visible={isVisible}
      >
        <LocationSearch
          loadingPlace={loadingPlace}
          deviceLocation={deviceLocation}
          onPickCurrentLocation={enableCurrentLocation ? pickCurrentLocation : undefined}
          onPickSuggestion={pickSuggestion}
          placeholder={placeholder}
        />
      </ZorviContextualMenu>
      <NoPermissionsAlertComponent />
    </>
  )
}

const styles = StyleSheet.create({
  button: {alignSelf: 'stretch', flex: 1, justifyContent: 'center'},
  sheet: {paddingBottom: 0},
})
