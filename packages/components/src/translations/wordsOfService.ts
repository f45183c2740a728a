import {isJapanese} from './isJapanese'

/** What a service answers in its own words, which most say in English alone: others read ours. */
export const wordsOfService = (message: string, ours: string) =>
  isJapanese() && !/[\u3040-\u30ff\u4e00-\u9fff]/.test(message) ? ours : message
