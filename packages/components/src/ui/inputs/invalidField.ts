import {Platform} from 'react-native'

/** Phones have no such state: there the line under the field says it all. */
export const invalidField = (error: unknown): object | undefined =>
  Platform.select({web: {'aria-invalid': Boolean(error)}})
