/** The gallery on its own, without the app around it. */
export const GetGalleryRoot = async () => (await import('./GalleryRoot')).GalleryRoot
