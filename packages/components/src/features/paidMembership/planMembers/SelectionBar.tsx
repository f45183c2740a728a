import ArrowLeft from 'lucide-react-native/icons/arrow-left'
import CornerDownRight from 'lucide-react-native/icons/corner-down-right'
import {use, useEffect, useState} from 'react'
import {Animated, StyleSheet} from 'react-native'
import {useSafeAreaInsets} from 'react-native-safe-area-context'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Motion} from '@/ui/look/Motion'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {MembershipPlanMembersContext} from './MembershipPlanMembersContext'

/** Slides over the header while members are selected. */
export function SelectionBar() {
  const {t} = useTranslation()
  const {top} = useSafeAreaInsets()
  const [{saveState, selectedUserIds}, setState] = use(MembershipPlanMembersContext)
  const count = selectedUserIds.size
  const {isShown, openness} = useOpenness(count > 0)
  const [lastCount, setLastCount] = useState(count)
  if (count > 0 && count !== lastCount) setLastCount(count)
  if (!isShown) return null

  const height = StyleConstants.MOBILE_HEADER_HEIGHT + top
  const translateY = openness.interpolate({inputRange: [0, 1], outputRange: [-height, 0]})
  const isBusy = saveState === 'saving'
  return (
    <Animated.View style={[styles.bar, {height, paddingTop: top, transform: [{translateY}]}]}>
      <FadingPressable
        accessibilityLabel={t('shared:cancel')}
        disabled={isBusy}
        hitSlop={8}
        onPress={() => setState(state => ({...state, selectedUserIds: new Set()}))}
        role="button"
      >
        <ArrowLeft color={NewPalette.fg} size={24} />
      </FadingPressable>
      <ZorviTypography aria-live="polite" style={styles.count} variant="body1-medium">
        {t('planMembers:selected', {count: lastCount})}
      </ZorviTypography>
      <NewZorviButton
        IconLeft={CornerDownRight}
        busy={isBusy}
        label={t('planMembers:move')}
        onPress={() => setState(state => ({...state, planChooserVisible: true}))}
      />
    </Animated.View>
  )
}

/** `isShown` stays true until the bar has slid out. */
const useOpenness = (isOpen: boolean) => {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const [openness] = useState(() => new Animated.Value(0))
  const [isShown, setIsShown] = useState(isOpen)
  if (isOpen && !isShown) setIsShown(true)
  useEffect(() => {
    const animation = Motion.timing(openness, {
      duration: ANIMATIONS_DISABLED ? 0 : 400,
      toValue: isOpen ? 1 : 0,
      useNativeDriver: false,
    })
    animation.start(({finished}) => {
      if (finished) setIsShown(isOpen)
    })
    return () => animation.stop()
  }, [ANIMATIONS_DISABLED, isOpen, openness])
  return {isShown, openness}
}

const styles = StyleSheet.create({
  bar: {
    ...ViewStyles.Row,
    backgroundColor: NewPalette.bg,
    borderBottomWidth: 1,
    borderColor: NewPalette.grey[200],
    gap: StyleConstants.SPACING,
    left: 0,
    paddingHorizontal: StyleConstants.SPACING,
    position: 'absolute',
    right: 0,
    top: 0,
  },
  count: {flex: 1},
})
