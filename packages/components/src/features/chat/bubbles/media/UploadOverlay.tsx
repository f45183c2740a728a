import CircleAlert from 'lucide-react-native/icons/circle-alert'
import Play from 'lucide-react-native/icons/play'
import {StyleSheet, View} from 'react-native'
import Svg, {Circle} from 'react-native-svg'
import {NewPalette} from '@/ui/look/palette'

type UploadOverlayProps = {
  /** From 0 to 1. */
  progress?: number
  size: 'lg' | 'sm'
  variant?: 'error' | 'loading' | 'playable'
}

const radius = 7
const circumference = 2 * Math.PI * radius

/** Covers a thumbnail with a play button, the upload progress or an error icon. */
export function UploadOverlay({progress = 0, size, variant}: UploadOverlayProps) {
  if (!variant) return null
  if (variant === 'playable') {
    const side = size === 'lg' ? 60 : 30
    return (
      <View style={styles.middle}>
        <View style={[styles.play, {height: side, width: side}]}>
          <Play color={NewPalette.white} fill={NewPalette.white} size={side / 2} />
        </View>
      </View>
    )
  }
  return (
    <View style={[styles.corner, styles.dim]}>
      {variant === 'error' ? (
        <CircleAlert color={NewPalette.error.base} size={17} />
      ) : (
        <Svg height={17} width={17}>
          <Circle
            cx={8.5}
            cy={8.5}
            fill="none"
            r={radius}
            stroke={NewPalette.white}
            strokeDasharray={[Math.max(progress, 0.01) * circumference, circumference]}
            strokeWidth={3}
          />
        </Svg>
      )}
    </View>
  )
}

const fill = StyleSheet.absoluteFill

const styles = StyleSheet.create({
  corner: {...fill, alignItems: 'flex-end', padding: 6},
  dim: {backgroundColor: '#0003'},
  middle: {...fill, alignItems: 'center', justifyContent: 'center'},
  play: {
    alignItems: 'center',
    backgroundColor: '#0008',
    borderRadius: 30,
    justifyContent: 'center',
  },
})
