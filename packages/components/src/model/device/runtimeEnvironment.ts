import {DetectInApp} from './DetectInApp'

const detected = new DetectInApp(globalThis.navigator?.userAgent ?? '')

export const userAgent: string = detected.ua
export const isMobile: boolean = detected.isMobile
export const browser: string = detected.browser
export const isInApp: boolean = detected.isInApp
