import {KeyboardAwareScrollView, type KeyboardAwareScrollViewProps} from './keyboardViews'

export function ZorviScrollView(props: KeyboardAwareScrollViewProps) {
  return <KeyboardAwareScrollView {...props} />
}
