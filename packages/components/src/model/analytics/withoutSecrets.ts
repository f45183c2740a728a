const HIDDEN = '[hidden]'

const privateNames =
  /^(.*password|passcode|otp|oobCode|(sms|signIn|oneTime|verification)Code|.*secret|messageText)$/i

/** `code` mostly tells what went wrong; six digits are a code that somebody was sent. */
const isPrivate = (name: string, value: string) =>
  value !== '' && (privateNames.test(name) || (name === 'code' && /^\d{6}$/.test(value)))

// A link may stand inside another one, its signs encoded once or more.
const linkSecrets =
  /(^|[?&#\s]|%(?:25)*(?:3F|26|23))(state|secret|oobCode|email|password|verificationId|\w*token)(=|%(?:25)*3D)(?:(?!%(?:25)*(?:26|23))[^&#\s"'<>\\])+/gi

/** Outside of links, `code=` tells what went wrong. */
const linkCodes =
  /([?&#]|%(?:25)*(?:3F|26|23))(code)(=|%(?:25)*3D)(?:(?!%(?:25)*(?:26|23))[^&#\s"'<>\\])+/gi

const jsonText = /"([^"\\]+)"(\s*:\s*)"((?:[^"\\]|\\.)*)"/g

const cleanText = (text: string) =>
  text
    .replace(linkSecrets, `$1$2$3${HIDDEN}`)
    .replace(linkCodes, `$1$2$3${HIDDEN}`)
    // The record of a failed action is logged as JSON; `text` in it is what somebody wrote.
    .replace(jsonText, (whole: string, name: string, colon: string, value: string) =>
      name === 'text' || isPrivate(name, value) ? `"${name}"${colon}"${HIDDEN}"` : whole,
    )

const isPlainObject = (value: object) => {
  const prototype: unknown = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}

/**
 * Everything that leaves the device for an outside service passes here: codes, passwords, the
 * secrets of links and the texts of messages stay behind.
 */
export function withoutSecrets<Value>(value: Value, name?: string): Value
export function withoutSecrets(value: unknown, name = ''): unknown {
  if (typeof value === 'string') return isPrivate(name, value) ? HIDDEN : cleanText(value)
  if (typeof value === 'number') return isPrivate(name, String(value)) ? HIDDEN : value
  if (Array.isArray(value)) return value.map(entry => withoutSecrets(entry, name))
  if (typeof value !== 'object' || value === null || !isPlainObject(value)) return value
  return Object.fromEntries(
    Object.entries(value).map(([key, entry]) => [key, withoutSecrets(entry, key)]),
  )
}
