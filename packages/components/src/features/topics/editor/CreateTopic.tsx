/*
 * Form for a new topic, with a name, a visibility and roles that are held in EditChatContext.
 * Pressing the button runs submit, which checks the name and then creates the topic through
 * form.send; the same form object supplies the button's busy state and the props of LeaveGuard.
 * After a failure, the error is logged and shown, and the entered values stay in the context.
 */
import {useContext, useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {isNameTooShort} from '@/model/groups/nameRules'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useSendingForm} from '@/ui/forms/useSendingForm'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useFailureToast} from '@/ui/overlays/useFailureToast'
import {TestId} from '@/ui/testIds/TestId'
import {EditChatContext} from './EditChatContext'
import {TopicAudience} from './TopicAudience'
import {useCreateTopic} from './useCreateTopic'

/** Creates a public or private topic of a group. */
export function CreateTopic() {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const createTopic = useCreateTopic()
  const showFailureToast = useFailureToast()
  const {t} = useTranslation()
  // Needs an EditChatContextProvider above it. The default context has an update function that
  // does nothing, so typing would have no effect.
  const [{chatName, isPrivate, roleIds}, change] = useContext(EditChatContext)
  const form = useSendingForm()
  // One id for as long as the form is mounted. A second attempt after a failure sends the same id,
  // even with a different name; an id made in submit would turn each attempt into a separate
  // request.
  const [requestId] = useState(randomUuid)
  // Changed by submit only, so typing neither shows nor removes the error.
  const [isNameShort, setIsNameShort] = useState(false)

  const submit = async () => {
    // Logged before the name is checked, so attempts with a name that is too short are included.
    logger.logEvent(AnalyticsEvent.SUBMIT_START)
    Keyboard.dismiss()
    // Spaces at the ends don't count towards the length and aren't sent. The field still shows the
    // text as it was typed.
    const title = chatName.trim()
    // Also removes the error of an earlier attempt. The next line has to check the title again,
    // because isNameShort keeps its old value until the next render.
    setIsNameShort(isNameTooShort(title))
    if (isNameTooShort(title)) return
    try {
      // The callback returns the navigation as a function instead of navigating itself, and does
      // so only once the topic exists, since the route needs it.
      await form.send(async () => {
        const topic = await createTopic({isPrivate, requestId, roleIds, title})
        return () => navigation.goToTopic(topic, {replace: true})
      })
    } catch (error) {
      // The button discards the promise of submit, so a failure has to be handled here to reach
      // the user.
      logger.logError(error, 'createTopic')
      showFailureToast(error)
    }
  }
  return (
    <>
      <LeaveGuard {...form.guard} />
      <MobileHeader left={<BackButton />} title={t('topics:createTopic')} underline />
      <ZorviScrollView
        contentContainerStyle={styles.scroll}
        keyboardOffset={120}
        keyboardShouldPersistTaps="handled"
        testID={TestId.Topics_CreateScrollView}
      >
        <ZorviContainer maxWidth="xs" style={styles.form}>
          <NewZorviTextInput
            error={isNameShort && t('topics:createNameErrorTwo')}
            label={t('topics:topicName')}
            onChangeText={text => change(state => ({...state, chatName: text}))}
            placeholder={t('topics:topicNamePlaceholder')}
            returnKeyType="done"
            testID={TestId.Topics_NameInput}
            value={chatName}
          />
          <TopicAudience
            isPrivate={isPrivate}
            onChange={audience => change(state => ({...state, ...audience}))}
            roleIds={roleIds}
          />
        </ZorviContainer>
      </ZorviScrollView>
      <StickyBottomView>
        <View style={styles.bar}>
          <NewZorviButton
            busy={form.isSending}
            label={t('topics:createTopic')}
            onPress={() => void submit()}
            size="large"
            testID={TestId.Topics_CreateTopicButton}
          />
        </View>
      </StickyBottomView>
    </>
  )
}

const styles = StyleSheet.create({
  bar: {padding: StyleConstants.SPACING},
  form: {gap: 24, padding: StyleConstants.SPACING},
  scroll: {paddingBottom: 160},
})
