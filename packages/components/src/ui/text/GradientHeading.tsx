import {balancedLines} from './balancedLines'
import {ZorviTypography} from './ZorviTypography'

type GradientHeadingProps = {lineHeight?: number; size: number; text: string}

/** A heading with a green to violet gradient. */
export function GradientHeading({lineHeight, size, text}: GradientHeadingProps) {
  return (
    <ZorviTypography
      align="center"
      role="heading"
      style={[{fontSize: size, lineHeight: lineHeight ?? size}, gradient, balancedLines]}
      variant="heading1-bold"
    >
      {text}
    </ZorviTypography>
  )
}

const gradient: object = {
  backgroundClip: 'text',
  backgroundImage: 'linear-gradient(to right, #31C783, #7237FF)',
  color: 'transparent',
  // Keeps descenders from being cut off.
  paddingBottom: '0.2em',
}
