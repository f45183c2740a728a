import {Platform} from 'react-native'
import {Addresses} from '@/config/settings'

/** Phones have it; browsers are offered it where a build names its store listing. */
export const canOfferApp = Platform.OS === 'web' && Addresses.appStoreId !== ''
