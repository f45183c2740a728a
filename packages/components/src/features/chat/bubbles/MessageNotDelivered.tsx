import CircleAlert from 'lucide-react-native/icons/circle-alert'
import Send from 'lucide-react-native/icons/send'
import Trash from 'lucide-react-native/icons/trash'
import {useContext} from 'react'
import type {MessageRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {ClearMessage} from '@/model/chat/threadsActions'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {t} from '@/translations/translate'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {touchPadding} from '@/ui/buttons/touchPadding'
import {NewPalette} from '@/ui/look/palette'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviListMenu} from '@/ui/overlays/menus/ZorviListMenu'

type NotDeliveredProps = {
  message: MessageRecord
  onResendMessage?: (message: MessageRecord) => void
}

/** Marks a message that could not be sent, with a menu to retry or remove it. */
export function MessageNotDelivered({message, onResendMessage}: NotDeliveredProps) {
  const dispatch = useAppDispatch()
  const {threadId} = useContext(ChatScreenContext)
  const [isOpen, open, close] = useZorviDialogState()
  const {key: messageId = ''} = message
  return (
    <>
      <FadingPressable
        accessibilityLabel={t('chats:notSent')}
        onPress={open}
        role="button"
        style={touchPadding(8)}
      >
        <CircleAlert color={NewPalette.error.base} size={24} />
      </FadingPressable>
      <ZorviListMenu
        description={t('chats:notSentHint')}
        items={[
          {
            Icon: Send,
            label: t('chats:retrySending'),
            onPress: () => onResendMessage?.(message),
          },
          {
            Icon: Trash,
            label: t('chats:clearMessage'),
            onPress: () => dispatch(ClearMessage({messageId, threadId})),
          },
        ]}
        onDismiss={close}
        title={t('chats:notSent')}
        visible={isOpen}
      />
    </>
  )
}
