import type {ComponentRef, Ref} from 'react'
import {Platform, StyleSheet, View, type ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useContentDimensions} from './ContentDimensions'
import {NewGroupStyles} from './NewGroupStyles'
import {Spacer} from './Spacer'

type NavigationBarProps = {
  busy?: boolean
  buttonLabel?: string
  buttonWidth?: ViewStyle['width']
  onNext?: () => void
  /** Shows a "Skip" button above the main one. */
  onSkip?: () => void
  ref?: Ref<ComponentRef<typeof View>>
  testID?: string
  testIdSkip?: string
}

/** Bottom bar for a step in a series of screens. */
export function NavigationBar({
  busy = false,
  buttonLabel,
  buttonWidth = '100%',
  onNext,
  onSkip,
  ref,
  testID,
  testIdSkip,
}: NavigationBarProps) {
  const {t} = useTranslation()
  const {matchXs} = useContentDimensions()
  const isWeb = Platform.OS === 'web'
  return (
    <View
      ref={ref}
      style={[NewGroupStyles.bottomNav, styles.bar, isWeb && !matchXs && styles.wideBar]}
    >
      {onSkip && (
        <>
          <NewZorviButton
            label={t('shared:skip')}
            mode="outlined"
            onPress={onSkip}
            size="large"
            testID={testIdSkip}
            width={buttonWidth}
          />
          <Spacer />
        </>
      )}
      <NewZorviButton
        busy={busy}
        label={buttonLabel}
        onPress={onNext}
        size="large"
        testID={testID}
        width={buttonWidth}
      />
      {!(isWeb && matchXs) && <Spacer />}
    </View>
  )
}

const styles = StyleSheet.create({
  bar: {
    alignSelf: 'center',
    justifyContent: 'center',
    maxWidth: StyleConstants.BREAKPOINT_XS,
    paddingHorizontal: StyleConstants.SPACING,
    paddingVertical: StyleConstants.SPACING,
  },
  wideBar: {paddingHorizontal: StyleConstants.SPACING * 1.5},
})
