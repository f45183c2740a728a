import type {TextProps} from 'react-native'

/** Props of a text that report what stands on each of its lines, now and when the text changes. */
export const useTextLines = (
  _text: string,
  onLines: (lines: string[]) => void,
): Pick<TextProps, 'onTextLayout'> => ({
  onTextLayout: ({nativeEvent}) => onLines(nativeEvent.lines.map(line => line.text)),
})
