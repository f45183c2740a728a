import {useState} from 'react'
import {Text} from 'react-native'
import {useTextLines} from './useTextLines'
import {ZorviTypography} from './ZorviTypography'

type GradientHeadingProps = {lineHeight?: number; size: number; text: string}

const from = [0x31, 0xc7, 0x83]
const to = [0x72, 0x37, 0xff]

const colorAt = (part: number) =>
  `rgb(${from.map((start, index) => Math.round(start + part * ((to[index] ?? 0) - start))).join()})`

/**
 * A heading with a green to violet gradient. React Native has no gradient text, so each letter gets its own
 * colour.
 */
export function GradientHeading({lineHeight, size, text}: GradientHeadingProps) {
  const [lines, setLines] = useState([text])
  const textProps = useTextLines(text, setLines)
  const letters = (lines.join('') === text ? lines : [text]).flatMap((line, lineIndex) =>
    [...line].map((letter, index) => ({
      color: colorAt(index / Math.max(line.length - 1, 1)),
      key: `${lineIndex}-${index}`,
      letter,
    })),
  )
  return (
    <ZorviTypography
      {...textProps}
      accessibilityLabel={text}
      align="center"
      // In a larger font, a word may not fit in a line.
      maxFontSizeMultiplier={1.1}
      role="heading"
      style={{fontSize: size, lineHeight: lineHeight ?? size}}
      textBreakStrategy="balanced"
      variant="heading1-bold"
    >
      {letters.map(({color, key, letter}) => (
        <Text key={key} style={{color}}>
          {letter}
        </Text>
      ))}
    </ZorviTypography>
  )
}
