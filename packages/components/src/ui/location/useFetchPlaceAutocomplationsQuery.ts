import {useQuery} from '@tanstack/react-query'
import {useLoggingService} from '../../model/analytics/LoggingContext'
import {MINUTE, WEEK} from '../../model/data/durations'
import type {DevicePosition} from './devicePosition'
import {LocationFirebase} from './LocationFirebase'

const MIN_INPUT_LENGTH = 3

export const useFetchPlaceAutocomplationsQuery = ({
  deviceLocation,
  input,
}: {
  deviceLocation: DevicePosition | null
  input: string
}) => {
  const logger = useLoggingService()
  return useQuery({
    enabled: input.length >= MIN_INPUT_LENGTH,
    gcTime: WEEK,
    queryFn: () => LocationFirebase.FetchPlaceAutocompletions({deviceLocation, input, logger}),
    queryKey: ['location-fetchPlaceAutocompletions', deviceLocation, input],
    staleTime: 10 * MINUTE,
  })
}
