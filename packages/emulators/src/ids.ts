import {randomBytes} from 'node:crypto'

export const newId = (length = 20) =>
  randomBytes(length * 2)
    .toString('base64')
    .replace(/[^A-Za-z0-9]/g, '')
    .slice(0, length)

/** Keys that sort by the time at which they were made. */
export const newKey = () => `${Date.now().toString(36).padStart(9, '0')}-${newId(10)}`
