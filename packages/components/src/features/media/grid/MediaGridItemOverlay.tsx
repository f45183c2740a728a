import CircleAlert from 'lucide-react-native/icons/circle-alert'
import {StyleSheet, View} from 'react-native'
import {NewPalette} from '@/ui/look/palette'
import {PlayButton} from '../video/PlayButton'
import {ProgressBar} from './ProgressBar'

type MediaGridItemOverlayProps = {
  /** From 0 to 1. */
  progress?: number
  size?: string
  variant?: 'error' | 'loading' | 'playable'
}

/** The play icon, upload progress or error over a photo or video. */
export function MediaGridItemOverlay({progress = 0, size, variant}: MediaGridItemOverlayProps) {
  if (!variant) return null
  if (variant === 'playable') return <PlayButton size={size === 'lg' ? 60 : 30} />
  return (
    <View style={styles.tint}>
      {variant === 'loading' ? (
        <ProgressBar color={NewPalette.white} progress={progress} size={17} />
      ) : (
        <CircleAlert color={NewPalette.error.base} size={17} />
      )}
    </View>
  )
}

const styles = StyleSheet.create({
  tint: {
    ...StyleSheet.absoluteFill,
    alignItems: 'flex-end',
    backgroundColor: '#00000033',
    padding: 4,
    pointerEvents: 'none',
  },
})
