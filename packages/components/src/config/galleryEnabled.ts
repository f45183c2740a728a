/** Whether an alpha build shows the gallery of components in place of the app. */
export const GALLERY_ENABLED: boolean = false
