import {useId} from 'react'
import Svg, {Defs, Path, RadialGradient, Stop} from 'react-native-svg'
import {NewPalette} from '@/ui/look/palette'

const outline =
  'M16.2 2.6a2 2 0 0 1 3.6 0l3.7 8.2 9 1a2 2 0 0 1 1.1 3.4l-6.7 6.1 1.9 8.8a2 2 0 0 1-2.9 2.1L18 27.8l-7.9 4.4a2 2 0 0 1-2.9-2.1l1.9-8.8-6.7-6.1a2 2 0 0 1 1.1-3.4l9-1z'

export function Star({filled = false, size = 36}: {filled?: boolean; size?: number}) {
  const id = `star${useId()}`
  return (
    <Svg aria-hidden height={size * 0.97222} viewBox="0 0 36 35" width={size}>
      <Defs>
        <RadialGradient cx="50%" cy="50%" id={id} r="50%">
          <Stop offset="0" stopColor="#FFC470" />
          <Stop offset="0.63" stopColor="#FFB850" />
          <Stop offset="1" stopColor="#FFA218" />
        </RadialGradient>
      </Defs>
      <Path d={outline} fill={filled ? `url(#${id})` : NewPalette.grey[200]} />
      <Path d="M18 4.5l-3 7.4-7.5.9c4-.4 8-2.300 10.500-8.300z" fill="#fff" opacity={0.2} />
    </Svg>
  )
}
