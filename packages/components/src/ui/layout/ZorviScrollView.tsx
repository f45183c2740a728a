import {
  KeyboardAwareScrollView,
  type KeyboardAwareScrollViewProps,
} from '@/ui/keyboard/keyboardViews'

export function ZorviScrollView(props: KeyboardAwareScrollViewProps) {
  return <KeyboardAwareScrollView {...props} />
}
