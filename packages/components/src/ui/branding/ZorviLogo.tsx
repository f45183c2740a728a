import Svg, {G, Path} from 'react-native-svg'
import {NewPalette} from '@/ui/look/palette'

export const logoWidth = 212
const HEIGHT = 194

/** The logo: two strokes that form a Z. With `color`, both have the same color. */
export function LogoMark({color}: {color?: string}) {
  return (
    <G fill="none" strokeLinecap="round" strokeLinejoin="round" strokeWidth={46}>
      <Path d="M172 157H46l60-60" stroke={color ?? NewPalette.primary.base} />
      <Path d="M40 37h126l-60 60" stroke={color ?? NewPalette.secondary.base} />
    </G>
  )
}

export function ZorviLogo({color, scale = 1}: {color?: string; scale?: number}) {
  return (
    <Svg
      accessibilityLabel="Zorvi"
      height={Math.round(HEIGHT * scale)}
      role="img"
      viewBox={`0 0 ${logoWidth} ${HEIGHT}`}
      width={Math.round(logoWidth * scale)}
    >
      <LogoMark color={color} />
    </Svg>
  )
}
