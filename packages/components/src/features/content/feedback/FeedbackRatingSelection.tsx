import {useEffect, useState} from 'react'
import {Animated, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useTranslation} from '@/translations/useTranslation'
import {ChoicePressable} from '@/ui/choices/ChoicePressable'
import {Motion} from '@/ui/look/Motion'
import {TestId} from '@/ui/testIds/TestId'
import {Star} from './Star'

const ratings = [1, 2, 3, 4, 5] as const

type FeedbackRatingSelectionProps = {
  onChange?: (rating: number) => void
  /** 0 if not selected. */
  rating: number
  readonly?: boolean
  starSize?: number
  style?: StyleProp<ViewStyle>
}

export function FeedbackRatingSelection(props: FeedbackRatingSelectionProps) {
  const {onChange, rating, readonly = false, starSize, style} = props
  const {t} = useTranslation()
  if (readonly) {
    return (
      <View
        accessibilityLabel={t('giveFeedback:stars', {count: rating})}
        accessible
        role="img"
        style={[styles.shown, style]}
      >
        {ratings.map(star => (
          <Star filled={star <= rating} key={star} size={starSize} />
        ))}
      </View>
    )
  }
  return (
    <View role="radiogroup" style={[styles.row, style]}>
      {ratings.map(star => (
        <ChoicePressable
          accessibilityLabel={t('giveFeedback:stars', {count: star})}
          isChosen={star === rating}
          key={star}
          onPress={() => onChange?.(star)}
          role="radio"
          style={styles.star}
          testID={`${TestId.Feedback_Rating}-${star}`}
        >
          <AnimatedEntrance delay={500 + (star - 1) * 150}>
            <Star filled={star <= rating} size={starSize} />
          </AnimatedEntrance>
        </ChoicePressable>
      ))}
    </View>
  )
}

function AnimatedEntrance({children, delay}: {children: React.ReactNode; delay: number}) {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const [scale] = useState(() => new Animated.Value(ANIMATIONS_DISABLED ? 1 : 0))
  useEffect(() => {
    const animation = Motion.spring(scale, {delay, toValue: 1, useNativeDriver: false})
    animation.start()
    return () => animation.stop()
  }, [delay, scale])
  return <Animated.View style={{transform: [{scale}]}}>{children}</Animated.View>
}

const styles = StyleSheet.create({
  row: {flexDirection: 'row', justifyContent: 'space-between'},
  shown: {flexDirection: 'row', gap: 8},
  star: {alignItems: 'center', flex: 1, paddingVertical: 8},
})
