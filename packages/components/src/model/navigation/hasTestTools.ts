import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'

/**
 * Enables the screens and links for tests. They exist only when the app uses the local emulators.
 */
export const hasTestTools = () => emulatedServicesAddress() !== undefined
