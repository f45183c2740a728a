import {AppState} from 'react-native'

/** Calls back whenever the app may be closed without further notice. */
export const watchBackground = (callback: () => void): void => {
  AppState.addEventListener('change', state => {
    if (state !== 'active') callback()
  })
}
