import {randomBytes} from 'node:crypto'

export const newId = (length = 20) =>
  randomBytes(length * 2)
    .toString('base64')
    .replace(/[^A-Za-z0-9]/g, '')
    .slice(0, length)

/** Creates keys that sort by creation time. */
export const newKey = () => `${Date.now().toString(36).padStart(9, '0')}-${newId(10)}`
