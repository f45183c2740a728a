import {Platform} from 'react-native'
import {Addresses} from '@/config/settings'

/** Whether to offer the app for download: only in browsers, and only if the build has a store page. */
export const canOfferApp = Platform.OS === 'web' && Addresses.appStoreId !== ''
