import {
  Children,
  isValidElement,
  type ReactNode,
  useContext,
  useEffect,
  useLayoutEffect,
  useState,
} from 'react'
import {Animated, Easing, Platform, StyleSheet, useWindowDimensions, View} from 'react-native'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {FocusedWhenOpen} from '@/ui/focus/FocusedWhenOpen'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {Motion} from '@/ui/look/Motion'
import type {GandroColumn} from './GandroColumn'
import {
  GandroContext,
  GandroContextProvider,
  type GandroContextProviderProps,
} from './GandroContext'
import type {GandroStepProps} from './GandroStep'

type GandroBodyProps = {
  /** Shown until the first step is known. */
  beforeFirstStep?: ReactNode
  /** `GandroStep`s in order; other children are ignored. */
  children?: ReactNode
  /** Maximum width of a step. */
  containerWidth?: number
  /** The flow starts when this is true. */
  ready?: boolean
  testID?: string
}

const readColumns = (children: ReactNode): GandroColumn[] =>
  Children.toArray(children).flatMap(child => {
    if (!isValidElement<Partial<GandroStepProps>>(child)) return []
    const {columnStyle, component: Step, screenName} = child.props
    if (!Step || !screenName) return []
    return {
      columnStyle,
      element: visible => <Step screenName={screenName} visible={visible} />,
      key: screenName,
      screenName,
      shouldShow: async data => (Step.shouldShow ? Step.shouldShow(data) : true),
    }
  })

/** Shows the steps of a flow one at a time. */
export function GandroContainer({
  beforeFirstStep,
  children,
  containerWidth,
  ready,
  testID,
  ...flowProps
}: GandroBodyProps & GandroContextProviderProps) {
  return (
    <GandroContextProvider {...flowProps}>
      <GandroBody
        beforeFirstStep={beforeFirstStep}
        containerWidth={containerWidth}
        ready={ready}
        testID={testID}
      >
        {children}
      </GandroBody>
    </GandroContextProvider>
  )
}

function GandroBody({
  beforeFirstStep,
  children,
  containerWidth = 500,
  ready = true,
  testID,
}: GandroBodyProps) {
  const flow = useContext(GandroContext)
  const {activeColumn, availableColumns, columns, register, start, totalColumns} = flow
  const {width: windowWidth} = useWindowDimensions()
  const [measuredWidth, setMeasuredWidth] = useState(0)
  const width = measuredWidth || Math.min(windowWidth, containerWidth)
  const offset = useSlideAnimation(activeColumn, width)
  const isRegistered = totalColumns >= 0

  useLayoutEffect(() => {
    if (!isRegistered) register(readColumns(children))
  }, [children, isRegistered, register])

  useEffect(() => {
    if (ready && availableColumns.length > 0) start()
  }, [availableColumns, ready, start])

  if (columns.length === 0 && beforeFirstStep) return beforeFirstStep
  if (!isRegistered) return <LoadingScreen />
  return (
    <View
      onLayout={({nativeEvent}) => setMeasuredWidth(nativeEvent.layout.width)}
      style={[styles.container, {maxWidth: containerWidth}]}
    >
      <Animated.View style={[styles.row, {transform: [{translateX: offset}]}]} testID={testID}>
        {columns.map(({columnStyle, element, key, screenName}, index) => {
          const isActive = index === activeColumn
          return (
            <View
              accessibilityElementsHidden={!isActive}
              key={key}
              style={[
                styles.column,
                {width},
                columnStyle,
                !hasSlideAnimation && !isActive && styles.hidden,
              ]}
            >
              <GandroContext value={{...flow, onNext: data => flow.onNext(data, screenName)}}>
                <FocusedWhenOpen isOpen={isActive} style={styles.step}>
                  {element(isActive)}
                </FocusedWhenOpen>
              </GandroContext>
            </View>
          )
        })}
      </Animated.View>
    </View>
  )
}

/** On Android and web, inactive steps are hidden instead of slid away: they must not get keyboard focus. */
const hasSlideAnimation = Platform.OS === 'ios'

const useSlideAnimation = (activeColumn: number, width: number) => {
  const {ANIMATIONS_DISABLED} = useZorviConfig()
  const [offset] = useState(() => new Animated.Value(0))
  useEffect(() => {
    if (!hasSlideAnimation) return
    Motion.timing(offset, {
      duration: activeColumn < 0 || ANIMATIONS_DISABLED ? 0 : 250,
      easing: Easing.inOut(Easing.quad),
      toValue: -width * Math.max(0, activeColumn),
      useNativeDriver: true,
    }).start()
  }, [ANIMATIONS_DISABLED, activeColumn, offset, width])
  return offset
}

const styles = StyleSheet.create({
  column: {flexShrink: 0},
  // Fills a screen; in a sheet, it has the height of its steps.
  container: {
    alignSelf: 'center',
    flexGrow: 1,
    flexShrink: 1,
    overflow: 'hidden',
    width: '100%',
  },
  hidden: {display: 'none'},
  row: {flexDirection: 'row', flexGrow: 1, flexShrink: 1},
  step: {flexGrow: 1, flexShrink: 1},
})
