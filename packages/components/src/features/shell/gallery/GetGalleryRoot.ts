/** Loads the gallery without the app. */
export const GetGalleryRoot = async () => (await import('./GalleryRoot')).GalleryRoot
