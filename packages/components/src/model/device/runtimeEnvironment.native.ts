// Native apps have no user agent and always run on a mobile device.

/** @public */
export const userAgent: string = ''
/** @public */
export const isMobile: boolean = true
/** @public */
export const browser: string = 'other'
/** @public */
export const isInApp: boolean = false
