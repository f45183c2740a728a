import Svg, {G, Path} from 'react-native-svg'
import {NewPalette} from '@/ui/look/palette'

export const logoWidth = 212
const HEIGHT = 194

/** The logo: two strokes that form a Z. */
export function LogoMark() {
  return (
    <G fill="none" strokeLinecap="round" strokeLinejoin="round" strokeWidth={46}>
      <Path d="M172 157H46l60-60" stroke={NewPalette.primary.base} />
      <Path d="M40 37h126l-60 60" stroke={NewPalette.secondary.base} />
    </G>
  )
}

export function ZorviLogo({scale = 1}: {scale?: number}) {
  return (
    <Svg
      accessibilityLabel="Zorvi"
      height={Math.round(HEIGHT * scale)}
      role="img"
      viewBox={`0 0 ${logoWidth} ${HEIGHT}`}
      width={Math.round(logoWidth * scale)}
    >
      <LogoMark />
    </Svg>
  )
}
