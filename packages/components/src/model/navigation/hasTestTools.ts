import {emulatedServicesAddress} from '@/model/data/UseFirebaseEmulators'

/** Screens and links for test tooling; they exist only where nobody's data is at stake. */
export const hasTestTools = () => emulatedServicesAddress() !== undefined
