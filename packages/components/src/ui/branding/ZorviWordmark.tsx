import Svg, {Circle, G, Path} from 'react-native-svg'
import {NewPalette} from '@/ui/look/palette'
import {LogoMark} from './ZorviLogo'

const WIDTH = 610
const HEIGHT = 194

/** The product's name with the logo as its first letter. */
export function ZorviWordmark({height = HEIGHT}: {height?: number}) {
  return (
    <Svg
      accessibilityLabel="Zorvi"
      height={height}
      role="img"
      viewBox={`0 0 ${WIDTH} ${HEIGHT}`}
      width={(height * WIDTH) / HEIGHT}
    >
      <LogoMark />
      <G
        fill="none"
        stroke={NewPalette.fg}
        strokeLinecap="round"
        strokeLinejoin="round"
        strokeWidth={30}
      >
        <Circle cx={287} cy={120} r={45} />
        <Path d="M374 75v90m0-45q0-45 38-45" />
        <Path d="M448 75l40 90 40-90" />
        <Path d="M574 75v90" />
      </G>
      <Circle cx={574} cy={30} fill={NewPalette.primary.base} r={17} />
    </Svg>
  )
}
