import type {ReactNode} from 'react'
import Svg, {Circle, Defs, G, LinearGradient, Path, Rect, Stop} from 'react-native-svg'

export type PlaceholderType =
  'announcement' | 'general' | 'introductions' | 'private' | 'social' | 'unknown'

const glyphs: Record<PlaceholderType, ReactNode> = {
  announcement: (
    <>
      <Path d="M130 205v70h50l130 65V140l-130 65z" />
      <Path d="M185 278l18 72h42l-14-58M345 205a52 52 0 0 1 0 70" />
    </>
  ),
  general: (
    <Path d="M240 130c-75 0-125 45-125 103 0 33 17 61 44 80l-14 47 57-26c12 2 25 3 38 3 75 0 125-46 125-104s-50-103-125-103z" />
  ),
  introductions: (
    <G rotation={45} origin="240, 240">
      <Path d="M165 250v-75a20 20 0 0 1 40 0v50-85a20 20 0 0 1 40 0v85-75a20 20 0 0 1 40 0v80-45a20 20 0 0 1 40 0v85a85 85 0 0 1-85 85c-35 0-58-14-76-42l-42-68a20 20 0 0 1 34-22z" />
    </G>
  ),
  private: (
    <>
      <Circle cx={185} cy={295} r={58} />
      <Path d="M227 253l113-113M300 180l38 38M262 218l28 28" />
    </>
  ),
  social: (
    <>
      <Rect height={210} rx={28} width={240} x={120} y={135} />
      <Circle cx={190} cy={200} r={10} />
      <Path d="M125 315l75-60 45 35 55-60 58 60" />
    </>
  ),
  unknown: null,
}

/** The image of a topic without a photo. */
export function PlaceHolderImage({size = 480, type}: {size?: number; type: PlaceholderType}) {
  const glyph = glyphs[type]
  if (!glyph) return null
  return (
    <Svg aria-hidden height={size} viewBox="0 0 480 480" width={size}>
      <Defs>
        <LinearGradient
          gradientUnits="userSpaceOnUse"
          id="placeholder"
          x1={-4.6}
          x2={480}
          y1={-4.6}
          y2={477.7}
        >
          <Stop offset={0} stopColor="#7237FF" />
          <Stop offset={1} stopColor="#31C783" />
        </LinearGradient>
      </Defs>
      <Rect fill="url(#placeholder)" height={480} width={480} />
      <G fill="none" stroke="#fff" strokeLinecap="round" strokeLinejoin="round" strokeWidth={20}>
        {glyph}
      </G>
    </Svg>
  )
}
