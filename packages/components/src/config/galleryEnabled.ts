/** Whether alpha builds show the component gallery instead of the app. */
export const GALLERY_ENABLED: boolean = false
