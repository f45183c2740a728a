import {KeyboardAwareScrollView, type KeyboardAwareScrollViewProps} from '../keyboard/keyboardViews'

export function ZorviScrollView(props: KeyboardAwareScrollViewProps) {
  return <KeyboardAwareScrollView {...props} />
}
