import {useContext} from 'react'
import {Text} from 'react-native'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {TextStyles} from '@/ui/look/textStyles'

type MentionProps = {onPress?: () => void; userId?: string; value: string}

/** A user's name within a message. With `userId`, pressing it opens the profile. */
export function MentionText({onPress, userId, value}: MentionProps) {
  const {onUserPress} = useContext(ChatScreenContext)
  const open = userId
    ? () => {
        onUserPress(userId)
        onPress?.()
      }
    : undefined
  return (
    <Text onPress={open} role={open && 'link'} style={TextStyles.bold}>
      {value}
    </Text>
  )
}
