import type {ImagePickerAsset} from 'expo-image-picker'

/** A page stays open behind its picker. */
export const noteAsker = (_asker: string): void => undefined
export const forgetAsker = (): void => undefined
export const takeLatePhoto = async (_asker: string): Promise<ImagePickerAsset | undefined> =>
  undefined
