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
 * Pressable only if it has a handler. A new message changes the numbers of all others: reading the number
 * from context here avoids rerendering the rest of each message.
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
