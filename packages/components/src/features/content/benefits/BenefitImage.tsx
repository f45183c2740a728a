import {View} from 'react-native'
import Svg, {Defs, LinearGradient, Path, Rect, Stop} from 'react-native-svg'
import {ZorviImage} from '@/ui/media/ZorviImage'

type BenefitImageProps = {borderRadius?: number; imageUrl?: string | null; size: number}

export function BenefitImage({borderRadius = 0, imageUrl, size}: BenefitImageProps) {
  return (
    <View style={{borderRadius, height: size, overflow: 'hidden', width: size}}>
      {imageUrl ? (
        <ZorviImage
          resizeHeight={size * 2}
          resizeWidth={size * 2}
          style={{height: size, width: size}}
          uri={imageUrl}
        />
      ) : (
        <Gift size={size} />
      )}
    </View>
  )
}

const line = {
  fill: 'none',
  stroke: '#fff',
  strokeLinecap: 'round',
  strokeLinejoin: 'round',
} as const

function Gift({size}: {size: number}) {
  return (
    <Svg aria-hidden height={size} viewBox="0 0 480 480" width={size}>
      <Defs>
        <LinearGradient id="gift" x1="0" x2="1" y1="0" y2="1">
          <Stop offset="0" stopColor="#7237FF" />
          <Stop offset="1" stopColor="#31C783" />
        </LinearGradient>
      </Defs>
      <Rect fill="url(#gift)" height="480" width="480" />
      <Path
        {...line}
        d="M160 240v96a12 12 0 0 0 12 12h136a12 12 0 0 0 12-12v-96"
        strokeWidth="20"
      />
      <Path {...line} d="M144 192h192v48H144z" strokeWidth="20" />
      <Path
        {...line}
        d="M240 192v156M240 192c-16-44-64-52-70-26-4 20 24 26 70 26zm0 0c16-44 64-52 70-26 4 20-24 26-70 26z"
        strokeWidth="19.2"
      />
    </Svg>
  )
}
