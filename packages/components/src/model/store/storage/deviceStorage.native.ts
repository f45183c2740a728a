import {createMMKV, type MMKV} from 'react-native-mmkv'

let opened: MMKV | undefined

/** The app's MMKV storage, opened on first use. */
export const deviceStorage = () => (opened ??= createMMKV())
