import MapPin from 'lucide-react-native/icons/map-pin'
import Navigation from 'lucide-react-native/icons/navigation'
import {useState} from 'react'
import {Platform, StyleSheet, Text, View} from 'react-native'
import {Addresses} from '@/config/settings'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {isWrittenWithoutSpaces} from '@/translations/textHelpers'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {useDebouncedText} from '@/ui/inputs/useDebouncedText'
import {NothingFound} from '@/ui/layout/notes/NothingFound'
import {RetryNote} from '@/ui/layout/notes/RetryNote'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviContextualMenuFlatList} from '@/ui/overlays/menus/ZorviContextualMenuFlatList'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import type {DevicePosition} from './devicePosition'
import type {PlaceSuggestion} from './LocationFirebase'
import {useFetchPlaceAutocomplationsQuery} from './useFetchPlaceAutocomplationsQuery'

/** Represents the device's location in the list of places. */
export const DevicePlaceId = 'device'

type LocationSearchProps = {
  /** Id of the chosen place whose details are loading. */
  loadingPlace: string
  deviceLocation: DevicePosition | null
  /** Omitted: the device's location isn't offered. */
  onPickCurrentLocation?: () => void
  onPickSuggestion: (suggestion: PlaceSuggestion) => void
  placeholder?: string
}

const noSuggestions: PlaceSuggestion[] = []

/** Searches when the user hasn't typed for this many ms. */
const TYPING_PAUSE = 1000

export function LocationSearch({
  loadingPlace,
  deviceLocation,
  onPickCurrentLocation,
  onPickSuggestion,
  placeholder,
}: LocationSearchProps) {
  const {t} = useTranslation()
  const [input, setInput] = useState('')
  const searched = useDebouncedText(input, TYPING_PAUSE)
  const query = useFetchPlaceAutocomplationsQuery({deviceLocation, input: searched})
  const firstPosition = onPickCurrentLocation ? 2 : 1

  return (
    <View style={styles.content}>
      <NewZorviTextInput
        LeftIcon={MapPin}
        autoCapitalize="words"
        autoComplete="off"
        autoFocus
        onChangeText={setInput}
        placeholder={placeholder}
        placeholderTextColor={NewPalette.grey[500]}
        returnKeyType="search"
        submitBehavior="submit"
        testID={TestId.LocationSelector_Input}
        value={input}
      />
      {query.isLoading && input ? (
        <Spinner style={styles.spinner} />
      ) : (
        <>
          <PreciseLocationHint />
          <ZorviContextualMenuFlatList
            ListEmptyComponent={
              query.isError ? (
                <RetryNote isBusy={query.isFetching} onRetry={query.refetch} />
              ) : (
                query.data && <NothingFound query={searched} />
              )
            }
            ListFooterComponent={Spacer}
            ListHeaderComponent={
              onPickCurrentLocation && (
                <PlaceRow
                  color={NewPalette.secondary.base}
                  hitSlop={16}
                  isBusy={loadingPlace === DevicePlaceId}
                  label={t('location:currentLocation')}
                  onPress={onPickCurrentLocation}
                  position={1}
                />
              )
            }
            data={query.data ?? noSuggestions}
            keyExtractor={({placeId}) => placeId}
            keyboardShouldPersistTaps="always"
            renderItem={({index, item}) => (
              <PlaceRow
                color={NewPalette.grey[950]}
                hitSlop={8}
                isBusy={loadingPlace === item.placeId}
                label={item.label}
                onPress={() => onPickSuggestion(item)}
                position={firstPosition + index}
              />
            )}
            showsVerticalScrollIndicator={false}
          />
        </>
      )}
    </View>
  )
}

function PreciseLocationHint() {
  const navigation = useZorviNavigation()
  return (
    <ZorviTypography
      color={NewPalette.grey[500]}
      onPress={() => navigation.goToExternalUri(`${Addresses.website}/help/location`)}
      role="link"
      style={styles.hint}
      variant="body2-regular"
    >
      {'📍 '}
      <TranslatedMarkup
        components={{highlight: <Text style={styles.highlight} />}}
        i18nKey="location:needPreciseLocation"
      />
    </ZorviTypography>
  )
}

type PlaceRowProps = {
  color: string
  hitSlop: number
  isBusy: boolean
  label: string
  onPress: () => void
  position: number
}

function PlaceRow({color, hitSlop, isBusy, label, onPress, position}: PlaceRowProps) {
  return (
    <FadingPressable
      aria-busy={isBusy}
      hitSlop={hitSlop}
      onPress={onPress}
      role="button"
      style={styles.row}
      testID={`${TestId.LocationSelector_Suggestion}-${position}`}
    >
      {isBusy ? (
        <Spinner color={color} size={16} style={styles.icon} />
      ) : (
        <Navigation color={color} size={16} style={styles.icon} />
      )}
      {/* Japanese addresses end with the place's name, and start the same for all places of a town. */}
      <ZorviTypography
        color={color}
        numberOfLines={isWrittenWithoutSpaces(label) ? undefined : 1}
        style={styles.label}
      >
        {label}
      </ZorviTypography>
    </FadingPressable>
  )
}

const styles = StyleSheet.create({
  content: {
    alignSelf: 'center',
    height: 264 + StyleConstants.SPACING,
    padding: StyleConstants.SPACING,
    paddingBottom: 0,
    width: '100%',
    ...(Platform.OS === 'web' && {maxWidth: 400 + 2 * StyleConstants.SPACING}),
  },
  highlight: {color: NewPalette.secondary.base, textDecorationLine: 'underline'},
  hint: {marginVertical: StyleConstants.SPACING / 2},
  icon: {flexShrink: 0},
  label: {flexShrink: 1},
  row: {...ViewStyles.Row, gap: StyleConstants.SPACING / 2, paddingVertical: 8},
  spinner: {marginTop: 32},
})
