import {LinearGradient} from 'expo-linear-gradient'
import Calendar from 'lucide-react-native/icons/calendar'
import {StyleSheet} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'

/** Placeholder for events without a cover. */
export function FallbackImage({size = 100}: {size?: number}) {
  return (
    <LinearGradient
      colors={['#7237FF', '#31C783']}
      end={{x: 1, y: 1}}
      start={{x: 0, y: 0}}
      style={[styles.picture, {height: size, width: size}]}
    >
      <Calendar color="#fff" size={size * 0.18} />
    </LinearGradient>
  )
}

const styles = StyleSheet.create({
  picture: {alignItems: 'center', justifyContent: 'center', borderRadius: StyleConstants.ROUNDNESS},
})
