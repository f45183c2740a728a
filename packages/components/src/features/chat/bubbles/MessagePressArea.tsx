import {type ReactNode, useContext} from 'react'
import {Pressable, type StyleProp, View, type ViewStyle} from 'react-native'
import {MessageNumbersContext} from './ConversationActions'

type PressAreaProps = {
  children: ReactNode
  isDisabled: boolean
  messageId: string
  onLongPress?: () => void
  onPress?: () => void
  style: StyleProp<ViewStyle>
}

/**
 * Only what does something when it is pressed is a button. The number is looked up here: with each
 * new message all others get another one, and nothing else of them is drawn anew.
 */
export function MessagePressArea({
  isDisabled,
  messageId,
  onLongPress,
  onPress,
  ...props
}: PressAreaProps) {
  const number = useContext(MessageNumbersContext).get(messageId)
  const testID = number ? `message-${number}` : undefined
  if (isDisabled || !onPress) return <View {...props} testID={testID} />
  return (
    <Pressable
      {...props}
      accessible={false}
      role="article"
      onLongPress={onLongPress}
      onPress={onPress}
      testID={testID}
    />
  )
}
