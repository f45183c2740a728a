import {useQuery} from '@tanstack/react-query'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {MINUTE, WEEK} from '@/model/time/durations'
import {isWrittenWithoutSpaces} from '@/translations/textHelpers'
import type {DevicePosition} from './devicePosition'
import {LocationFirebase} from './LocationFirebase'

/** Japanese place names can be as short as one or two characters, such as 東京 or 津. */
const minLengthOf = (input: string) => (isWrittenWithoutSpaces(input) ? 1 : 3)

export const useFetchPlaceAutocomplationsQuery = ({
  deviceLocation,
  input,
}: {
  deviceLocation: DevicePosition | null
  input: string
}) => {
  const logger = useLoggingService()
  return useQuery({
    enabled: input.length >= minLengthOf(input),
    gcTime: WEEK,
    queryFn: () => LocationFirebase.FetchPlaceAutocompletions({deviceLocation, input, logger}),
    queryKey: ['location-fetchPlaceAutocompletions', deviceLocation, input],
    staleTime: 10 * MINUTE,
  })
}
