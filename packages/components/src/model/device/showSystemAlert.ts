/** For failures outside any screen. A browser's own alert has one button, which closes it. */
export const showSystemAlert = (
  title: string,
  message: string,
  _buttons?: {onPress?: () => void; text: string}[],
): void => globalThis.alert?.(`${title}\n\n${message}`)
