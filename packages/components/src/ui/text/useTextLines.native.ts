import type {TextProps} from 'react-native'

/** Returns props for a Text that report the content of each line, initially and when the text changes. */
export const useTextLines = (
  _text: string,
  onLines: (lines: string[]) => void,
): Pick<TextProps, 'onTextLayout'> => ({
  onTextLayout: ({nativeEvent}) => onLines(nativeEvent.lines.map(line => line.text)),
})
