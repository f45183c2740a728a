/** For errors that don't belong to a screen. The browser's alert has only one button, which closes it. */
export const showSystemAlert = (
  title: string,
  message: string,
  _buttons?: {onPress?: () => void; text: string}[],
): void => globalThis.alert?.(`${title}\n\n${message}`)
