import {decomposeForSearch} from '../../../components/src/translations/textHelpers.ts'
import {isRecord} from '../checks.ts'
import {FunctionError} from '../FunctionError.ts'
import {type SamplePlace, samplePlaces, toPickedPlace} from '../samples/samplePlaces.ts'
import {readNumber, readText} from './callable.ts'
import type {Call, Callables} from './callable.ts'

/** Splits text into words, ignoring case, accents, punctuation and the type of kana. */
const readWords = (text: string) =>
  decomposeForSearch(text)
    .normalize('NFC')
    .split(/[^\p{L}\p{N}]+/u)
    .filter(word => word !== '')

const searchTexts = new Map(
  samplePlaces.map(place => [
    place.id,
    readWords(`${place.english} ${place.japanese} ${place.reading}`).join(' '),
  ]),
)

const languageOf = (call: Call) =>
  readText(call.app, 'locale').startsWith('ja') ? 'japanese' : 'english'

export const locationFunctions = {
  'location-fetchLocationFromPlaceId': (payload, call) => {
    const place = samplePlaces.find(({id}) => id === readText(payload, 'placeId'))
    if (!place) throw new FunctionError('not-found', 'There is no such place')
    return toPickedPlace(place, languageOf(call))
  },

  'location-fetchPlaceAutocompletions': (payload, call) => {
    const words = readWords(readText(payload, 'input'))
    const found = samplePlaces.filter(
      ({id}) => words.length > 0 && words.every(word => searchTexts.get(id)?.includes(word)),
    )
    const userLocation = isRecord(payload.location) ? payload.location : null
    const distance = ({lat, long}: SamplePlace) =>
      userLocation
        ? Math.hypot(lat - readNumber(userLocation, 'lat'), long - readNumber(userLocation, 'long'))
        : 0
    return {
      places: found
        .toSorted((left, right) => distance(left) - distance(right))
        .map(place => ({label: place[languageOf(call)], placeId: place.id})),
    }
  },
} satisfies Callables
