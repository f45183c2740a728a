import {Platform} from 'react-native'

/**
 * Ties a field to the line that says what is wrong with it. Phones have no such state: there the line
 * itself says it all.
 */
export const invalidField = (error: unknown, lineId?: string): object | undefined =>
  Platform.select({
    web: {
      'aria-describedby': typeof error === 'string' && error ? lineId : undefined,
      'aria-invalid': Boolean(error),
    },
  })
