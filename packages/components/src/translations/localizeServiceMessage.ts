import {isJapanese} from './isJapanese'

/** Replaces a service's English error message with the app's own text for Japanese users. */
export const localizeServiceMessage = (message: string, fallback: string) =>
  isJapanese() && !/[\u3040-\u30ff\u4e00-\u9fff]/.test(message) ? fallback : message
