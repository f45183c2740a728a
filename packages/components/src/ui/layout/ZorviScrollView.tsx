import {type ComponentRef, useCallback, useImperativeHandle, useRef} from 'react'
import type {HostInstance, ScrollView} from 'react-native'
import {ScrollToErrorContext} from '@/ui/inputs/ScrollToErrorContext'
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

type Target = {field: HostInstance; isTyping: boolean; spaceBelow: number}

const scrollTo = async (view: View, {field, isTyping, spaceBelow}: Target) => {
  const [frame, content] = [view.getNativeScrollRef(), view.getInnerViewRef()]
  if (!frame || !content) return
  const [outer, inner, {height, y}] = await Promise.all([frame, content, field].map(measure))
  if (!outer || !inner) return
  const end = outer.y + outer.height
  const isShown = isTyping
    ? y < end && y + height > outer.y
    : y >= outer.y && y + height <= end - spaceBelow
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
  const scrolledTo = useRef<HostInstance>(null)
  // Only the first field that reports an error is scrolled to: effects run top to bottom. `spaceBelow` is the
  // height of the bar above the keyboard, which always covers that part.
  const scrollToError = useCallback(
    (field: HostInstance, isTyping: boolean) => {
      if (scrolledTo.current || !view.current) return
      scrolledTo.current = field
      setTimeout(() => (scrolledTo.current = null))
      void scrollTo(view.current, {field, isTyping, spaceBelow: keyboardOffset ?? 0})
    },
    [keyboardOffset],
  )
  return (
    <KeyboardAwareScrollView {...props} keyboardOffset={keyboardOffset} ref={view}>
      <ScrollToErrorContext value={scrollToError}>{children}</ScrollToErrorContext>
    </KeyboardAwareScrollView>
  )
}
