import Reply from 'lucide-react-native/icons/reply'
import {useContext} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {useSelector} from 'react-redux'
import {
  selectOneUserProfile,
  type UserProfilesRootState,
} from '@/model/auth/profiles/userProfilesSelectors'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {ResolveFirstName} from '@/model/members/nameHelpers'
import {t} from '@/translations/translate'
import {NewPalette} from '@/ui/look/palette'
import {ViewStyles} from '@/ui/look/viewStyles'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

/** The name of the quoted message's author, as the object of "replied to". */
export const getSenderShortName = (
  {ownerId, senderId, userId}: {ownerId: string; senderId: string; userId: string},
  firstName: string,
) => {
  if (senderId === ownerId) {
    return t(userId === senderId ? 'chats:replyYourself' : 'chats:replyThemself')
  }
  if (userId === ownerId) return t('chats:replyYou')
  return firstName ? t('chats:replyPerson', {name: firstName}) : t('chats:replySomeone')
}

type ReplyToTextProps = {
  containerStyle?: StyleProp<ViewStyle>
  /** Shows "replied to" instead of "replying to". */
  pastTense?: boolean
  replyToMessage: MessageRecord
  senderUserId: string
}

export function ReplyToText({
  containerStyle,
  pastTense = false,
  replyToMessage: {ownerId = ''},
  senderUserId,
}: ReplyToTextProps) {
  const {userId} = useContext(ChatScreenContext)
  const firstName = useSelector((state: UserProfilesRootState) =>
    ResolveFirstName(selectOneUserProfile(state, ownerId)),
  )
  const name = getSenderShortName({ownerId, senderId: senderUserId, userId}, firstName)
  return (
    <View style={[styles.row, senderUserId === userId && styles.own, containerStyle]}>
      <Reply color={NewPalette.grey[500]} size={14} style={styles.icon} />
      <ZorviTypography color={NewPalette.grey[500]} style={styles.text} variant="caption-regular">
        {t(pastTense ? 'chats:repliedTo' : 'chats:replyingTo', {name})}
      </ZorviTypography>
    </View>
  )
}

const styles = StyleSheet.create({
  icon: {transform: [{scaleX: -1}]},
  own: {justifyContent: 'flex-end'},
  row: {...ViewStyles.Row, gap: 4, maxWidth: '100%'},
  text: {flexShrink: 1},
})
