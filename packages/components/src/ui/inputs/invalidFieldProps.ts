import {Platform} from 'react-native'

/**
 * Links a field to its error message for screen readers. React Native has no equivalent on iOS and Android,
 * where the message is read out by itself.
 */
export const invalidFieldProps = (error: unknown, lineId?: string): object | undefined =>
  Platform.select({
    web: {
      'aria-describedby': typeof error === 'string' && error ? lineId : undefined,
      'aria-invalid': Boolean(error),
    },
  })
