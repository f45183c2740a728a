import Plus from 'lucide-react-native/icons/plus'
import {useContext, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {longestPollOption, MessageFlags, type MessageFlagsRecord} from '@/model/chat/chatRecords'
import {ChatScreenContext} from '@/model/chat/ChatScreenContext'
import {THREAD_TYPE_ANNOUNCEMENT, ThreadTypeUtils} from '@/model/chat/threadTypes'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {ZorviInputHelper} from '@/ui/inputs/ZorviInputHelper'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useIfStillOpen, useMarkSending} from '@/ui/overlays/layers/sendingOverlay'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {listPollErrors, makePoll} from './newPoll'
import {useCreatePoll} from './useCreatePoll'

/** The back end rejects longer questions. */
const maxQuestionLength = 2000

export function PollForm({onDismiss, visible}: {onDismiss: () => void; visible: boolean}) {
  const {t} = useTranslation()
  return (
    <NativeModal closeButton onDismiss={onDismiss} title={t('polls:createPoll')} visible={visible}>
      {visible && <PollFormInternal onDismiss={onDismiss} />}
    </NativeModal>
  )
}

function PollFormInternal({onDismiss}: {onDismiss: () => void}) {
  const {t} = useTranslation()
  const {communityId, threadId, threadType} = useContext(ChatScreenContext)
  const [question, setQuestion] = useState('')
  const [options, setOptions] = useState<readonly string[]>(['', ''])
  const [hasSubmitted, setHasSubmitted] = useState(false)
  const [isDialogOpen, openDialog, closeDialog] = useZorviDialogState()
  const {createPoll, isBusy} = useCreatePoll(useIfStillOpen(onDismiss))
  useMarkSending(isBusy)
  const errors = listPollErrors({options, question})

  const submit = (flags?: MessageFlagsRecord) => {
    setHasSubmitted(true)
    if (errors.options || errors.question) return
    Keyboard.dismiss()
    const parent = ThreadTypeUtils.UsesChatCollections(threadType)
      ? {chatId: threadId}
      : {communityId, threadId}
    createPoll(makePoll({options, question}, parent, flags))
  }

  return (
    <View style={styles.form}>
      <LeaveGuard
        hasUnsavedChanges={!isBusy && [question, ...options].some(text => text !== '')}
        isSaving={false}
      />
      <ZorviScrollView
        keyboardOffset={120}
        contentContainerStyle={styles.content}
        keyboardShouldPersistTaps="handled"
      >
        <NewZorviTextInput
          error={hasSubmitted && errors.question && t('polls:questionRequired')}
          label={t('polls:question')}
          maxLength={maxQuestionLength}
          onChangeText={setQuestion}
          returnKeyType="done"
          testID={TestId.Polls_QuestionInput}
          value={question}
        />
        <View style={styles.options}>
          <ZorviTypography variant="body1-medium">{t('polls:options')}</ZorviTypography>
          {options.map((option, index) => (
            <NewZorviTextInput
              characterCount={longestPollOption}
              key={index}
              maxLength={longestPollOption}
              onChangeText={text => setOptions(options.with(index, text))}
              placeholder={t('polls:addOptionWithCount', {count: index + 1})}
              returnKeyType="done"
              testID={`${TestId.Polls_OptionInput}-${index + 1}`}
              value={option}
            />
          ))}
          <ZorviInputHelper error={hasSubmitted && errors.options && t('polls:optionsRequired')} />
        </View>
        <NewZorviButton
          IconLeft={Plus}
          debounce={false}
          label={t('polls:addOption')}
          mode="outlined"
          onPress={() => setOptions([...options, ''])}
          size="medium"
        />
      </ZorviScrollView>
      <StickyBottomView>
        <NewZorviButton
          busy={isBusy}
          label={t('shared:create')}
          onPress={() => (threadType === THREAD_TYPE_ANNOUNCEMENT ? openDialog() : submit())}
          size="large"
          style={styles.create}
        />
      </StickyBottomView>
      <NewZorviDialog
        actions={[
          {
            label: t('topics:inAppOnly'),
            onPress: () => submit({[MessageFlags.SUPPRESS_ANNOUNCEMENT_EMAIL]: true}),
          },
          {label: t('topics:inAppAndEmail'), mode: 'outlined', onPress: () => submit()},
        ]}
        body={t('topics:sendAnnouncementConfirmationBody')}
        onDismiss={closeDialog}
        title={t('topics:sendAnnouncementConfirmationTitle')}
        visible={isDialogOpen}
      />
    </View>
  )
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING * 1.5, padding: StyleConstants.SPACING, paddingBottom: 120},
  create: {margin: StyleConstants.SPACING},
  form: {flex: 1},
  options: {gap: StyleConstants.SPACING / 2},
})
