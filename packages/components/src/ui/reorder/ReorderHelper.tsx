import {useContext, useEffect, useState} from 'react'
import {Animated, Platform, StyleSheet} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useTranslation} from '@/translations/useTranslation'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {ReorderContext} from './ReorderContext'

/** Shows instructions while an item is selected. */
export function ReorderHelper({bottomOffset = 0}: {bottomOffset?: number}) {
  const {selectedItemId} = useContext(ReorderContext)
  return selectedItemId ? <InstructionBar bottomOffset={bottomOffset} /> : null
}

function InstructionBar({bottomOffset}: {bottomOffset: number}) {
  const {t} = useTranslation()
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const {bottom} = useSafeAreaInsets()
  const [offset] = useState(() => new Animated.Value(100))

  useEffect(() => {
    Motion.timing(offset, {
      duration: ANIMATIONS_DISABLED ? 0 : 500,
      toValue: 0,
      useNativeDriver: Platform.OS !== 'web',
    }).start()
  }, [ANIMATIONS_DISABLED, offset])

  return (
    <Animated.View
      aria-live="polite"
      style={[styles.bar, {marginBottom: bottom + bottomOffset, transform: [{translateY: offset}]}]}
    >
      <ZorviTypography>{t('shared:reorderInstructions')}</ZorviTypography>
    </Animated.View>
  )
}

const styles = StyleSheet.create({
  bar: {
    backgroundColor: NewPalette.grey[100],
    bottom: 0,
    left: 0,
    padding: StyleConstants.SPACING,
    position: 'absolute',
    right: 0,
  },
})
