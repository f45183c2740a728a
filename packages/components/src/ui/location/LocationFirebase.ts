import type {LoggingService} from '@/model/analytics/LoggingService'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import type {DevicePosition} from './devicePosition'

export type PlaceSuggestion = {label: string; placeId: string}

/**
 * A chosen place. At run time it may have more fields from the back end, which are stored with the record.
 */
export type PickedLocation = DevicePosition & {isDeviceLocation?: boolean; label: string}

export class LocationFirebase {
  static async FetchPlaceAutocompletions({
    deviceLocation,
    input,
    logger,
  }: {
    deviceLocation: DevicePosition | null
    input: string
    logger: LoggingService
  }) {
    const {data} = await FirebaseFunctionsCallable<{places?: PlaceSuggestion[]} | null>({
      logger,
      name: 'location-fetchPlaceAutocompletions',
      payload: {
        input,
        ...(deviceLocation && {location: {lat: deviceLocation.lat, long: deviceLocation.long}}),
      },
    })
    return data?.places ?? []
  }

  static async FetchLocationFromPlaceId({
    logger,
    placeId,
  }: {
    logger: LoggingService
    placeId: string
  }) {
    const {data} = await FirebaseFunctionsCallable<PickedLocation>({
      logger,
      name: 'location-fetchLocationFromPlaceId',
      payload: {placeId},
    })
    return data
  }
}
