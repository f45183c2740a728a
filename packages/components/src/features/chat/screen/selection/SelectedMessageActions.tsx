import Copy from 'lucide-react-native/icons/copy'
import Download from 'lucide-react-native/icons/download'
import Reply from 'lucide-react-native/icons/reply'
import Trash from 'lucide-react-native/icons/trash'
import {useContext, useRef} from 'react'
import {type HostInstance, StyleSheet, View} from 'react-native'
import {useImageDownloader} from '@/features/media/download/ImageDownloaderContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import type {MessageRecord, PollRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {useTranslation} from '@/translations/useTranslation'
import {type ButtonIcon, NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useTabAfterOpener} from '@/ui/focus/useTabAfterOpener'
import {FadeInView} from '@/ui/layout/FadeInView'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useCopyText} from '@/ui/overlays/snackbar/useCopyText'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {listMessageMedia} from '../../bubbles/media/messageMedia'
import {useThreadPhotoRecords} from '../../bubbles/media/useThreadPhotoRecords'
import {findFileToSave, listActions} from './messageActions'
import {useDeleteContent} from './useDeleteContent'

type ActionsProps = {
  /** Shown below the selected item, where a screen reader focuses next, instead of over the text input. */
  isInRow: boolean
  mediaId: string
  message?: MessageRecord
  poll?: PollRecord
  replyToMessage: (messageId: string) => void
  unselectMessage: () => void
}

/** The actions for the selected message or poll. */
export function SelectedMessageActions({
  isInRow,
  mediaId,
  message,
  poll,
  replyToMessage,
  unselectMessage,
}: ActionsProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const downloader = useImageDownloader()
  const copyText = useCopyText()
  const showSnackbar = useShowSnackbar()
  const photos = useThreadPhotoRecords()
  const {isAdmin, joined = false, threadType, userId} = useContext(ChatScreenContext)
  const {deleteMessage, deletePoll} = useDeleteContent()
  const bar = useRef<HostInstance>(null)
  useTabAfterOpener(bar)
  const [isDialogOpen, openDialog, closeDialog] = useZorviDialogState()
  const actions = listActions({message, poll}, {isAdmin, threadType, userHasJoined: joined, userId})

  const copy = async () => {
    unselectMessage()
    if (await copyText(message?.content ?? '')) showSnackbar({text: t('chats:messageCopied')})
  }
  const save = () => {
    if (!message) return
    unselectMessage()
    const file = findFileToSave(message, listMessageMedia(message, photos), mediaId)
    const properties = {...file, context: 'ChatScreen', threadType}
    if (!file.contentType || !file.downloadUrl) {
      const error = new Error('missing required download input')
      logger.logError(error, 'error while downloading media in chat', properties)
      return
    }
    logger.logEvent(AnalyticsEvent.IMAGE_DOWNLOAD, properties)
    void downloader.download(file.downloadUrl, file.contentType, () =>
      showSnackbar({text: t('chats:downloaded')}),
    )
  }
  const remove = () => {
    logger.logEvent(AnalyticsEvent.CHAT_DELETE_MESSAGE)
    if (message?.key) deleteMessage(message.key)
    else if (poll?.id) deletePoll(poll.id)
  }
  const close = () => {
    closeDialog()
    unselectMessage()
  }

  return (
    <View ref={bar} style={isInRow ? styles.inRow : StyleSheet.absoluteFill}>
      <FadeInView moveUpBy={25} style={[styles.bar, !isInRow && StyleSheet.absoluteFill]}>
        {actions.canCopy && (
          <Action Icon={Copy} label={t('chats:messageActionCopy')} onPress={() => void copy()} />
        )}
        {actions.canReply && (
          <Action
            Icon={Reply}
            label={t('chats:messageActionReply')}
            onPress={() => replyToMessage(message?.key ?? '')}
          />
        )}
        {actions.canSave && (
          <Action Icon={Download} label={t('chats:messageActionSave')} onPress={save} />
        )}
        {actions.canDelete && (
          <Action Icon={Trash} label={t('chats:messageActionDelete')} onPress={openDialog} />
        )}
        <NewZorviDialog
          actions={[
            {color: NewPalette.error.base, label: t('shared:delete'), onPress: remove},
            {color: NewPalette.fg, label: t('shared:cancel'), mode: 'outlined'},
          ]}
          body={t('chats:deleteBody')}
          onDismiss={close}
          title={t('chats:deleteTitle')}
          visible={isDialogOpen}
        />
      </FadeInView>
    </View>
  )
}

function Action(props: {Icon: ButtonIcon; label: string; onPress: () => void}) {
  return (
    <NewZorviButton
      IconLeft={props.Icon}
      label={props.label}
      mode="outlined"
      onPress={props.onPress}
      size="small"
      style={styles.action}
    />
  )
}

const styles = StyleSheet.create({
  // Fits three buttons on the smallest phone.
  action: {flex: 1, paddingHorizontal: 8},
  bar: {
    alignItems: 'center',
    backgroundColor: NewPalette.bg,
    flexDirection: 'row',
    gap: 4,
    justifyContent: 'center',
    paddingHorizontal: 8,
  },
  // Leaves space for the reaction bar.
  inRow: {marginTop: 40},
})
