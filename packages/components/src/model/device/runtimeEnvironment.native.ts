/** An app knows no user agent, and always runs on a mobile device. */
export const userAgent: string = ''
export const isMobile: boolean = true
export const browser: string = 'other'
export const isInApp: boolean = false
