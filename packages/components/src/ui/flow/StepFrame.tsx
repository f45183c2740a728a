import {type ReactNode, useContext, useEffect, useState} from 'react'
import {Platform, type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {DropShadowScrollView} from '@/ui/layout/DropShadowScrollView'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {StyleConstants} from '@/ui/look/styleConstants'
import type {FlowNavRowProps} from './FlowNavRow'
import {GandroContext} from './GandroContext'
import {GandroTopNav} from './GandroTopNav'
import {useStepPlace} from './useStepPlace'

/** What a step asks of the frame around it. */
export type FramedStepProps = {
  backDisabled?: boolean
  /** Stands above the buttons. */
  bottomElement?: ReactNode
  busy?: boolean
  /** "Continue" without one; null leaves the main button out. */
  buttonLabel?: string | null
  buttonMode?: 'contained' | 'outlined'
  /** Styles the box around the buttons. */
  buttonStyle?: StyleProp<ViewStyle>
  children: ReactNode
  disabled?: boolean
  /** Runs before the flow closes without being completed. */
  onDismiss?: () => void
  /** What the main button does; without it, it leads to the next step. */
  onNext?: () => void
  /** Adds a button that passes the step over. */
  onSkip?: () => void
  /** The name of the step inside. */
  screen: string
  style?: StyleProp<ViewStyle>
  testIdNext?: string
  testIdScroll?: string
  testIdSkip?: string
}

type StepFrameProps = FramedStepProps & Omit<FlowNavRowProps, 'backButton'>

/** The frame of a flow's steps: each flow hands it the title and what the flow is about. */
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
  // Buttons of a step that slides by would be a second set.
  const {isActive} = useStepPlace(screen)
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

/** A double tap's second half comes within this time. */
const settleTime = 400

/** The buttons of all steps stand in one place: a double tap on one must not press the next. */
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
    // The room that Apple's phones keep under the bar is enough.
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
