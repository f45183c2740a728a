import {useEffect, useState} from 'react'
import {Animated, Easing, Platform, StyleSheet, useWindowDimensions, View} from 'react-native'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'

type ConfettiProps = {
  /** In milliseconds. */
  startDelay?: number
  visible: boolean
}

const useNativeDriver = Platform.OS !== 'web'

const PIECES = 100
const RISE_MS = 500
const FALL_MS = 3000
const riseShare = RISE_MS / (RISE_MS + FALL_MS)
const moments = [0, riseShare, 1]
const colors = [
  NewPalette.primary.base,
  NewPalette.secondary.base,
  NewPalette.error.base,
  '#f5b700',
  '#00a878',
]

/** Random flight of a piece, relative to the window's size. */
const makePiece = (index: number) => ({
  color: colors[index % colors.length],
  drift: (Math.random() - 0.5) * 0.3,
  height: 0.3 + Math.random() * 0.6,
  isRound: index % 4 === 0,
  key: index,
  side: Math.random() - 0.5,
  turns: 2 + Math.random() * 6,
})

/** A single burst from the bottom centre of its parent. */
export function Confetti({startDelay = 100, visible}: ConfettiProps) {
  return visible && !Motion.isReduced() ? <Burst startDelay={startDelay} /> : null
}

function Burst({startDelay}: {startDelay: number}) {
  const {height, width} = useWindowDimensions()
  const [pieces] = useState(() => Array.from({length: PIECES}, (_, index) => makePiece(index)))
  const [progress] = useState(() => new Animated.Value(0))
  const [isOver, setIsOver] = useState(false)

  useEffect(() => {
    const flight = Animated.sequence([
      Animated.delay(startDelay),
      Motion.timing(progress, {
        duration: RISE_MS,
        easing: Easing.out(Easing.quad),
        toValue: riseShare,
        useNativeDriver,
      }),
      Motion.timing(progress, {
        duration: FALL_MS,
        easing: Easing.in(Easing.quad),
        toValue: 1,
        useNativeDriver,
      }),
    ])
    flight.start(({finished}) => setIsOver(finished))
    return () => flight.stop()
  }, [progress, startDelay])

  if (isOver) return null
  return (
    <View aria-hidden style={styles.layer}>
      {pieces.map(piece => (
        <Animated.View
          key={piece.key}
          style={[
            styles.piece,
            piece.isRound && styles.round,
            {
              backgroundColor: piece.color,
              opacity: progress.interpolate({
                inputRange: [0, 0.01, 0.7, 1],
                outputRange: [0, 1, 1, 0],
              }),
              transform: [
                {
                  translateX: progress.interpolate({
                    inputRange: moments,
                    outputRange: [0, piece.side * width, (piece.side + piece.drift) * width],
                  }),
                },
                {
                  translateY: progress.interpolate({
                    inputRange: moments,
                    outputRange: [0, -piece.height * height, 0],
                  }),
                },
                {
                  rotateX: progress.interpolate({
                    inputRange: [0, 1],
                    outputRange: ['0deg', `${Math.round(piece.turns * 360)}deg`],
                  }),
                },
                {rotateZ: `${Math.round(piece.side * 180)}deg`},
              ],
            },
          ]}
        />
      ))}
    </View>
  )
}

const styles = StyleSheet.create({
  layer: {
    alignItems: 'center',
    bottom: 0,
    left: 0,
    pointerEvents: 'none',
    position: 'absolute',
    right: 0,
  },
  piece: {height: 8, position: 'absolute', width: 14},
  round: {borderRadius: 5, height: 10, width: 10},
})
