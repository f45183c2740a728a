import {useCallback, useEffect, useRef, useState} from 'react'
import {
  findNodeHandle,
  type HostInstance,
  Keyboard,
  useWindowDimensions,
  View,
  type ViewProps,
} from 'react-native'
import {KeyboardControllerNative} from 'react-native-keyboard-controller'
import {isPad} from './isPad'
import {SpaceBelowContext} from './SpaceBelowContext'

/** On iPads, page sheets end above the bottom of the window. */
function PadModalArea({children, ...props}: ViewProps) {
  const {height: windowHeight} = useWindowDimensions()
  const area = useRef<HostInstance>(null)
  const [spaceBelow, setSpaceBelow] = useState(0)
  const measure = useCallback(async () => {
    const tag = findNodeHandle(area.current)
    if (!tag) return
    try {
      // React Native's own methods measure relative to the modal.
      const {height, y} = await KeyboardControllerNative.viewPositionInWindow(tag)
      setSpaceBelow(Math.max(0, Math.round(windowHeight - y - height)))
    } catch {
      // The modal is not in the window yet.
    }
  }, [windowHeight])
  // iOS moves the sheet up when the keyboard opens.
  useEffect(() => {
    const subscription = Keyboard.addListener('keyboardWillShow', () => void measure())
    return () => subscription.remove()
  }, [measure])

  return (
    <View {...props} collapsable={false} onLayout={() => void measure()} ref={area}>
      <SpaceBelowContext value={spaceBelow}>{children}</SpaceBelowContext>
    </View>
  )
}

/** The content of a modal. */
export const ModalArea = isPad ? PadModalArea : View
