import {createMMKV, type MMKV} from 'react-native-mmkv'

let opened: MMKV | undefined

/** The one storage file of the app, opened when it is first needed. */
export const deviceStorage = () => (opened ??= createMMKV())
