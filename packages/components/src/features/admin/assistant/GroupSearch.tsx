import Copy from 'lucide-react-native/icons/copy'
import Send from 'lucide-react-native/icons/send'
import {useContext, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {MessageList} from '@/features/chat/list/MessageList'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {CommunityContext} from '@/model/groups/CommunityContext'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {FadingPressable} from '@/ui/buttons/FadingPressable'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {FadeInView} from '@/ui/layout/FadeInView'
import {useBottomBar} from '@/ui/layout/bottomBars'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {useCopyText} from '@/ui/overlays/snackbar/useCopyText'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {AssistantEntry, PendingAnswer} from './AssistantEntry'
import {AssistantWelcome} from './AssistantWelcome'
import type {ConversationEntry} from './GroupAssistantMessage'
import {useAssistantConversation} from './useAssistantConversation'

/** A conversation with the group's assistant. */
export function GroupSearch() {
  const {communityId} = useContext(CommunityContext)
  const {entries, isPending, send, setText, text} = useAssistantConversation(communityId)
  const [selected, setSelected] = useState<ConversationEntry>()
  const clearSelection = () => {
    Keyboard.dismiss()
    setSelected(undefined)
  }
  return (
    <View style={styles.chat}>
      <EarlyAccessBanner />
      {entries.length === 0 ? (
        <AssistantWelcome />
      ) : (
        <MessageList
          ListFooterComponent={isPending ? <PendingAnswer onPressOutside={clearSelection} /> : null}
          contentContainerStyle={styles.list}
          data={entries}
          keyExtractor={({key}) => key}
          renderItem={({item}) => (
            <AssistantEntry
              entry={item}
              onPressOutside={clearSelection}
              onSelect={() => setSelected(item)}
            />
          )}
          style={styles.chat}
        />
      )}
      <Composer isBusy={isPending} onChange={setText} onSend={() => void send()} text={text} />
      {selected && <CopyBar entry={selected} onDone={() => setSelected(undefined)} />}
    </View>
  )
}

function EarlyAccessBanner() {
  const {t} = useTranslation()
  const navigation = useZorviNavigation()
  return (
    <View style={styles.banner}>
      <ZorviTypography align="center" variant="body2-regular">
        {t('groupSearch:bannerTitle')}
      </ZorviTypography>
      <ZorviTypography
        align="center"
        onPress={() => navigation.goToSupportChat()}
        role="link"
        style={styles.bannerLink}
        variant="body2-regular"
      >
        {t('groupSearch:bannerLink')}
      </ZorviTypography>
    </View>
  )
}

type ComposerProps = {
  isBusy: boolean
  onChange: (text: string) => void
  onSend: () => void
  text: string
}

function Composer({isBusy, onChange, onSend, text}: ComposerProps) {
  const {t} = useTranslation()
  const isDisabled = isBusy || text === ''
  const bar = useBottomBar()
  return (
    <View ref={bar} style={styles.composer}>
      <View style={styles.field}>
        <NewZorviTextInput
          autoCapitalize="sentences"
          containerStyle={styles.plainField}
          maxHeight={120}
          multiline
          onChangeText={onChange}
          placeholder={t('topics:sendMessage')}
          testID={TestId.Chat_MessageInput}
          value={text}
        />
      </View>
      <FadingPressable
        accessibilityLabel={t('shared:send')}
        aria-disabled={isDisabled}
        disabled={isDisabled}
        onPress={onSend}
        role="button"
        style={styles.send}
        testID={TestId.Chat_SendButton}
      >
        <Send color={isDisabled ? NewPalette.grey[500] : NewPalette.secondary.base} size={24} />
      </FadingPressable>
    </View>
  )
}

/** Covers the composer while an entry is selected. */
function CopyBar({entry, onDone}: {entry: ConversationEntry; onDone: () => void}) {
  const {t} = useTranslation()
  const copyText = useCopyText()
  const logger = useLoggingService()
  const showSnackbar = useShowSnackbar()
  const copy = async () => {
    onDone()
    if (!(await copyText(entry.content ?? ''))) return
    logger.logEvent(AnalyticsEvent.GroupAssistant_CopyMessage, {role: entry.role})
    showSnackbar({text: t('adminMetrics:messageCopied')})
  }
  return (
    <FadeInView moveUpBy={20} style={styles.copyBar}>
      <NewZorviButton
        IconLeft={Copy}
        label={t('chats:messageActionCopy')}
        mode="text"
        onPress={copy}
        size="small"
      />
    </FadeInView>
  )
}

const styles = StyleSheet.create({
  banner: {
    backgroundColor: NewPalette.secondary.lightest,
    gap: 2,
    padding: StyleConstants.SPACING / 2,
  },
  bannerLink: {...TextStyles[500], textDecorationLine: 'underline'},
  chat: {flex: 1},
  composer: {
    alignItems: 'flex-end',
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    flexDirection: 'row',
    paddingRight: StyleConstants.SPACING,
  },
  copyBar: {
    alignItems: 'center',
    backgroundColor: NewPalette.bg,
    borderTopColor: NewPalette.grey[200],
    borderTopWidth: 1,
    bottom: 0,
    left: 0,
    minHeight: 56,
    justifyContent: 'center',
    position: 'absolute',
    right: 0,
  },
  field: {flex: 1},
  list: {minHeight: '100%', paddingBottom: StyleConstants.SPACING},
  plainField: {borderWidth: 0},
  send: {alignItems: 'center', height: 52, justifyContent: 'center', width: 32},
})
