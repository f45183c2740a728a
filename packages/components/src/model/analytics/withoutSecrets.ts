const HIDDEN = '[hidden]'

const privateNames =
  /^(.*password|email|passcode|otp|oobCode|(sms|signIn|oneTime|verification)Code|.*secret|messageText)$/i

/** `code` is usually an error code; six digits are a verification code. */
const isPrivate = (name: string, value: string) =>
  value !== '' && (privateNames.test(name) || (name === 'code' && /^\d{6}$/.test(value)))

// Links can be nested, with their special characters URL-encoded once or more. `q` is a search term.
const linkSecrets =
  /(^|[?&#\s]|%(?:25)*(?:3F|26|23))(q|state|secret|oobCode|email|password|verificationId|\w*token)(=|%(?:25)*3D)(?:(?!%(?:25)*(?:26|23))[^&#\s"'<>\\])+/gi

/** Outside of links, `code=` is usually followed by an error code. */
const linkCodes =
  /([?&#]|%(?:25)*(?:3F|26|23))(code)(=|%(?:25)*3D)(?:(?!%(?:25)*(?:26|23))[^&#\s"'<>\\])+/gi

const jsonText = /"([^"\\]+)"(\s*:\s*)"((?:[^"\\]|\\.)*)"/g

const cleanText = (text: string) =>
  text
    .replace(linkSecrets, `$1$2$3${HIDDEN}`)
    .replace(linkCodes, `$1$2$3${HIDDEN}`)
    // Failed Redux actions are logged as JSON, where `text` is a user's message.
    .replace(jsonText, (whole: string, name: string, colon: string, value: string) =>
      name === 'text' || isPrivate(name, value) ? `"${name}"${colon}"${HIDDEN}"` : whole,
    )

const isPlainObject = (value: object) => {
  const prototype: unknown = Object.getPrototypeOf(value)
  return prototype === Object.prototype || prototype === null
}

/**
 * Removes email addresses, codes, passwords, secrets and search terms in links, and message texts. Applied to
 * everything that is sent to an outside service.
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
