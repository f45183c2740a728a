/** Web pages can't open the browser's settings. */
export const openAppSettings = async (): Promise<void> => undefined
