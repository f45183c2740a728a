import {useState} from 'react'
import {View} from 'react-native'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import type {PickedLocation} from '@/ui/location/LocationFirebase'
import {LocationSelector} from '@/ui/location/LocationSelector'
import {Example} from './Example'

export function LocationExamples() {
  const [place, setPlace] = useState<PickedLocation>()
  const field = (
    <View pointerEvents="none">
      <NewZorviTextInput placeholder="Where?" presentationOnly value={place?.label} />
    </View>
  )
  return (
    <>
      <Example title="a place">
        <LocationSelector
          placeholder="Search for a place"
          renderButton={field}
          setLocation={setPlace}
          testID="place"
        />
      </Example>
      <Example title="a place or where I am">
        <LocationSelector
          enableCurrentLocation
          placeholder="Search for a place"
          renderButton={field}
          setLocation={setPlace}
          testID="place-near-me"
        />
      </Example>
    </>
  )
}
