import {type ReactNode, useContext, useEffect, useState} from 'react'
import {Platform, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {ConnectionStatusBar} from '@/ui/layout/notes/ConnectionStatusBar'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {StyleConstants} from '@/ui/look/styleConstants'
import type {FlowNavRowProps} from './FlowNavRow'
import {GandroContext} from './GandroContext'
import {GandroTopNav} from './GandroTopNav'
import {useStepPosition} from './useStepPosition'

/** Options of a step for the frame around it. */
export type FramedStepProps = {
  backDisabled?: boolean
  /** Shown above the buttons. */
  bottomElement?: ReactNode
  busy?: boolean
  /** Default: "Continue". null hides the main button. */
  buttonLabel?: string | null
  buttonMode?: 'contained' | 'outlined'
  /** Style of the view around the buttons. */
  buttonStyle?: StyleProp<ViewStyle>
  children: ReactNode
  disabled?: boolean
  /** Called before the flow is dismissed without being completed. */
  onDismiss?: () => void
  /** Called by the main button. Default: go to the next step. */
  onNext?: () => void
  /** Shows a "Skip" button. */
  onSkip?: () => void
  /** Screen name of the step. */
  screen: string
  style?: StyleProp<ViewStyle>
  testIdNext?: string
  testIdScroll?: string
  testIdSkip?: string
}

type StepFrameProps = FramedStepProps & Omit<FlowNavRowProps, 'backButton'>

/** Layout of a flow's steps: top bar, scrolling content and buttons. */
export function StepFrame({
  backDisabled = false,
  bottomElement,
  busy = false,
  buttonLabel,
  buttonMode = 'contained',
  buttonStyle,
  children,
  disabled = false,
  onDismiss,
  onNext,
  onSkip,
  screen,
  style,
  testIdNext,
  testIdScroll,
  testIdSkip,
  ...navProps
}: StepFrameProps) {
  const {t} = useTranslation()
  const flow = useContext(GandroContext)
  const [barHeight, setBarHeight] = useState(0)
  // Only the active step has buttons: during the slide animation, there would be two sets.
  const {isActive} = useStepPosition(screen)
  const isSettled = useIsSettled(isActive)
  const hasButton = buttonLabel !== null
  return (
    <View style={[styles.step, style]}>
      <GandroTopNav
        {...navProps}
        backButton={!backDisabled}
        onDismiss={() => {
          onDismiss?.()
          flow.onDismiss(false)
        }}
      />
      <ConnectionStatusBar />
      <DropShadowScrollView
        contentContainerStyle={[
          styles.content,
          {paddingBottom: StyleConstants.SPACING + barHeight},
        ]}
        keyboardOffset={barHeight + 32}
        testID={testIdScroll}
      >
        {children}
      </DropShadowScrollView>
      {isActive && (hasButton || !!bottomElement) && (
        <StickyBottomView onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}>
          <View style={[styles.buttons, !isSettled && styles.untouched, buttonStyle]}>
            {bottomElement}
            {onSkip && (
              <NewZorviButton
                label={t('shared:skip')}
                mode="outlined"
                onPress={onSkip}
                size="large"
                testID={testIdSkip}
                width="100%"
              />
            )}
            {hasButton && (
              <NewZorviButton
                busy={busy}
                disabled={disabled}
                label={buttonLabel ?? t('shared:continue')}
                mode={buttonMode}
                onPress={onNext ?? (() => void flow.onNext())}
                size="large"
                testID={testIdNext}
                width="100%"
              />
            )}
          </View>
        </StickyBottomView>
      )}
    </View>
  )
}

/** The second tap of a double tap comes within this many ms. */
const settleTime = 400

/**
 * The buttons of all steps have the same position: a double tap must not press the next step's button too.
 */
const useIsSettled = (isActive: boolean) => {
  const [isSettled, setIsSettled] = useState(false)
  if (isSettled && !isActive) setIsSettled(false)
  useEffect(() => {
    if (!isActive) return undefined
    const timer = setTimeout(() => setIsSettled(true), settleTime)
    return () => clearTimeout(timer)
  }, [isActive])
  return isSettled
}

const barPadding = StyleConstants.SPACING * 1.5

const styles = StyleSheet.create({
  buttons: {
    gap: StyleConstants.SPACING,
    padding: barPadding,
    // The bottom safe area on iOS adds enough space.
    paddingBottom: Platform.OS === 'ios' ? StyleConstants.SPACING / 2 : barPadding,
  },
  content: {
    gap: StyleConstants.SPACING,
    paddingHorizontal: StyleConstants.SPACING,
    paddingTop: StyleConstants.SPACING,
  },
  step: {flex: 1},
  untouched: {pointerEvents: 'none'},
})
