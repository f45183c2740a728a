import {hide, preventAutoHideAsync} from 'expo-splash-screen'

/** Keeps the splash screen visible until the first screen is ready. */
export const preventSplashHiding = () => void preventAutoHideAsync()
export const hideSplash = () => hide()
