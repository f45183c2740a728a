import {DetectInApp} from './DetectInApp'

const detected = new DetectInApp(globalThis.navigator?.userAgent ?? '')

/** @public */
export const userAgent: string = detected.ua
/** @public */
export const isMobile: boolean = detected.isMobile
/** @public */
export const browser: string = detected.browser
/** @public */
export const isInApp: boolean = detected.isInApp
