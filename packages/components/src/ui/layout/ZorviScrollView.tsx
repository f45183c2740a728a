import {type ComponentRef, useCallback, useImperativeHandle, useRef} from 'react'
import type {HostInstance, ScrollView} from 'react-native'
import {MistakeContext} from '@/ui/inputs/ScrollToErrorContext'
import {
  KeyboardAwareScrollView,
  type KeyboardAwareScrollViewProps,
} from '@/ui/keyboard/keyboardViews'
import {Motion} from '@/ui/look/Motion'
import {StyleConstants} from '@/ui/look/styleConstants'

type View = ComponentRef<typeof ScrollView>

const measure = (view: HostInstance) =>
  new Promise<{height: number; y: number}>(answer =>
    view.measureInWindow((_x, y, _width, height) => answer({height, y})),
  )

type Target = {field: HostInstance; isTyping: boolean; roomBelow: number}

const scrollTo = async (view: View, {field, isTyping, roomBelow}: Target) => {
  const [frame, content] = [view.getNativeScrollRef(), view.getInnerViewRef()]
  if (!frame || !content) return
  const [outer, inner, {height, y}] = await Promise.all([frame, content, field].map(measure))
  if (!outer || !inner) return
  const end = outer.y + outer.height
  const isShown = isTyping
    ? y < end && y + height > outer.y
    : y >= outer.y && y + height <= end - roomBelow
  if (isShown) return
  view.scrollTo({
    animated: !Motion.isReduced(),
    y: Math.max(0, y - inner.y - StyleConstants.SPACING),
  })
}

export function ZorviScrollView({
  children,
  keyboardOffset,
  ref,
  ...props
}: KeyboardAwareScrollViewProps) {
  const view = useRef<View>(null)
  useImperativeHandle<View | null, View | null>(ref, () => view.current)
  const shown = useRef<HostInstance>(null)
  // Only the first field that reports an error is scrolled to: effects run top to bottom. `roomBelow` is the
  // height of the bar above the keyboard, which always covers that part.
  const showMistake = useCallback(
    (field: HostInstance, isTyping: boolean) => {
      if (shown.current || !view.current) return
      shown.current = field
      setTimeout(() => (shown.current = null))
      void scrollTo(view.current, {field, isTyping, roomBelow: keyboardOffset ?? 0})
    },
    [keyboardOffset],
  )
  return (
    <KeyboardAwareScrollView {...props} keyboardOffset={keyboardOffset} ref={view}>
      <MistakeContext value={showMistake}>{children}</MistakeContext>
    </KeyboardAwareScrollView>
  )
}
