import Check from 'lucide-react-native/icons/check'
import CircleCheck from 'lucide-react-native/icons/circle-check'
import {useEffect, useState} from 'react'
import {Animated, Easing} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviButton} from './NewZorviButton'
import {Spinner} from './Spinner'
import {ZorviIconButton} from './ZorviIconButton'

type ConfirmButtonProps = {
  disabled?: boolean
  label?: string
  onPress?: () => void
  /** Shows a spinner instead of the button. */
  showActivityIndicator?: boolean
  testID?: string
  visible?: boolean
}

/** The header's button that finishes an edit; scales in when `visible` becomes true. */
export function ConfirmButton({
  disabled = false,
  label,
  onPress,
  showActivityIndicator = false,
  testID,
  visible = true,
}: ConfirmButtonProps) {
  const {matchXs} = useContentDimensions()
  const {t} = useTranslation()
  const [scale] = useState(() => new Animated.Value(0))
  const [isShown, setIsShown] = useState(visible)
  if (visible && !isShown) setIsShown(true)

  useEffect(() => {
    const animation = Motion.timing(scale, {
      duration: 400,
      easing: Easing.cubic,
      toValue: visible ? 1 : 0,
      useNativeDriver: false,
    })
    animation.start(({finished}) => {
      if (finished && !visible) setIsShown(false)
    })
    return () => animation.stop()
  }, [scale, visible])

  if (showActivityIndicator) return <Spinner size="small" />
  if (!isShown) return null
  const text = label ?? t('shared:save')
  const button = {disabled: disabled || !visible, onPress, testID}
  return (
    <Animated.View style={{transform: [{scale}]}}>
      {matchXs ? (
        <ZorviIconButton
          {...button}
          Icon={Check}
          accessibilityLabel={text}
          backgroundColor={NewPalette.secondary.base}
          iconColor={NewPalette.white}
        />
      ) : (
        <NewZorviButton {...button} IconLeft={CircleCheck} color={NewPalette.fg} label={text} />
      )}
    </Animated.View>
  )
}
