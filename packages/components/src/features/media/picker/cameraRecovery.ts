import type {ImagePickerAsset} from 'expo-image-picker'

/** Browsers keep the page open during the capture. */
export const storeCameraRequest = (_recoveryKey: string): void => undefined
export const clearCameraRequest = (): void => undefined
export const recoverCameraCapture = async (
  _recoveryKey: string,
): Promise<ImagePickerAsset | undefined> => undefined
