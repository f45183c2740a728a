import {hide, preventAutoHideAsync} from 'expo-splash-screen'

/** The launch picture stays until the first screen stands. */
export const keepSplash = () => void preventAutoHideAsync()
export const hideSplash = () => hide()
