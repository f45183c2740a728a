import Check from 'lucide-react-native/icons/check'
import Plus from 'lucide-react-native/icons/plus'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {useInitialGroupId} from '@/model/groups/useInitialGroupId'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {SimpleIconButton} from '@/ui/buttons/SimpleIconButton'
import {SwitchControl} from '@/ui/choices/SwitchControl'
import {LeaveGuard, shortDiscardTexts} from '@/ui/forms/LeaveGuard'
import {useKeepScreenOpen} from '@/ui/forms/unsavedForms'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {TestId} from '@/ui/testIds/TestId'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {DeleteQuestionSheet} from './DeleteQuestionSheet'
import {PrivateMemberInfoCustomInput} from './PrivateMemberInfoCustomInput'
import {PublishedSheet} from './PublishedSheet'
import {
  standardDetails,
  type StandardDetail,
  usePrivateMemberInfoForm,
} from './usePrivateMemberInfoForm'

const rows = {
  birthDate: ['birthday', 'birthdaySubText', TestId.EditPrivateInfo_Birthday],
  emergencyContact: [
    'emergencyContact',
    'emergencyContactSubText',
    TestId.EditPrivateInfo_EmergencyContact,
  ],
  gender: ['gender', 'genderSubText', TestId.EditPrivateInfo_Gender],
  mailingAddress: [
    'mailingAddress',
    'mailingAddressSubText',
    TestId.EditPrivateInfo_MailingAddress,
  ],
  phoneNumber: ['phoneNumber', 'phoneNumber', TestId.EditPrivateInfo_PhoneNumber],
} as const satisfies Record<StandardDetail, readonly string[]>

/** With more required answers, fewer people complete joining, so the form shows a warning. */
const maxRecommendedRequests = 4

/** Edits which private info new members must give. Only leaders can read the answers. */
export function PrivateMemberInfo() {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const communityId = useInitialGroupId()
  const [isPublished, showPublished, hidePublished] = useZorviDialogState()
  const [hasPublished, setHasPublished] = useState(false)
  const form = usePrivateMemberInfoForm(communityId, () => {
    setHasPublished(true)
    showPublished()
  })
  const [barHeight, setBarHeight] = useState(0)
  const [deletedId, setDeletedId] = useState('')
  const [newId, setNewId] = useState('')
  // The leader may have to answer the published questions too. The group's access checks must not replace this
  // screen before the leader has seen the confirmation.
  useKeepScreenOpen(hasPublished)
  if (!form) return <LoadingScreen />

  const {customQuestions} = form
  const getText = (id: string) => customQuestions.find(question => question.id === id)?.text ?? ''
  const finishNewQuestion = () => {
    if (getText(newId) === '') form.removeQuestion(newId)
    setNewId('')
  }
  const publish = async () => {
    const asked = Object.fromEntries(standardDetails.map(name => [name, form.isAsked(name)]))
    const customQuestionsLength = customQuestions.length
    if (!(await form.publish())) return
    setNewId('')
    logger.logEvent(AnalyticsEvent.PrivateInfo_AdminSettings_Submitted, {
      ...asked,
      customQuestionsLength,
    })
  }

  return (
    <>
      <LeaveGuard {...form.guard} texts={shortDiscardTexts} />
      <ZorviScrollView
        contentContainerStyle={{paddingBottom: barHeight}}
        keyboardOffset={barHeight + 32}
        keyboardShouldPersistTaps="handled"
        testID={TestId.EditPrivateInfo_ScrollView}
      >
        <ZorviContainer maxWidth="xs" style={styles.content}>
          <ZorviTypography>
            {t('newMemberOnboardings:newMembersMustComplatePrivateInfo')}
          </ZorviTypography>
          <View>
            <SwitchControl
              description={t('newMemberOnboardings:collectedByDefault')}
              disabled
              onValue={() => undefined}
              style={styles.row}
              testID={TestId.EditPrivateInfo_Email}
              title={t('shared:email')}
              value
            />
            {standardDetails.map(name => {
              const [title, description, testID] = rows[name]
              return (
                <SwitchControl
                  description={t(`newMemberOnboardings:${description}`)}
                  key={name}
                  onValue={isOn => form.setAsked(name, isOn)}
                  style={styles.row}
                  testID={testID}
                  title={t(`newMemberOnboardings:${title}`)}
                  value={form.isAsked(name)}
                />
              )
            })}
            {customQuestions
              .filter(({id}) => id !== newId)
              .map(({id, text}) => (
                <PrivateMemberInfoCustomInput
                  customQuestion={text}
                  key={id}
                  onChange={newText => form.setQuestion(id, newText)}
                  onConfirmDelete={() => setDeletedId(id)}
                />
              ))}
          </View>
          {newId !== '' && (
            <NewZorviTextInput
              RightComponent={
                <SimpleIconButton
                  Icon={Check}
                  accessibilityLabel={t('shared:save')}
                  onPress={finishNewQuestion}
                  size={24}
                  testID={TestId.EditPrivateInfo_AddCustomQuestion}
                />
              }
              autoCapitalize="sentences"
              autoFocus
              containerStyle={styles.newQuestion}
              onChangeText={text => form.setQuestion(newId, text)}
              onSubmitEditing={finishNewQuestion}
              placeholder={t('newMemberOnboardings:addCustomFieldPlaceholder')}
              returnKeyType="next"
              testID={TestId.EditPrivateInfo_CustomInput}
              value={getText(newId)}
            />
          )}
          <NewZorviButton
            IconLeft={Plus}
            label={t('newMemberOnboardings:addCustomField')}
            mode="outlined"
            onPress={() => {
              if (newId) finishNewQuestion()
              setNewId(randomUuid())
            }}
            size="medium"
            testID={TestId.EditPrivateInfo_AddCustomInput}
          />
        </ZorviContainer>
      </ZorviScrollView>
      <StickyBottomView onLayout={({nativeEvent}) => setBarHeight(nativeEvent.layout.height)}>
        <View style={styles.bar}>
          {form.requestCount > maxRecommendedRequests && (
            <ZorviTypography color={NewPalette.error.base} role="status" variant="body2-regular">
              {t('newMemberOnboardings:newMemberConversionDecreaseWarning')}
            </ZorviTypography>
          )}
          <NewZorviButton
            busy={form.isSaving}
            label={t('newMemberOnboardings:publish')}
            onPress={publish}
            size="large"
            testID={TestId.EditPrivateInfo_Save}
          />
        </View>
      </StickyBottomView>
      <DeleteQuestionSheet
        onConfirm={() => form.removeQuestion(deletedId)}
        onDismiss={() => setDeletedId('')}
        question={getText(deletedId)}
        visible={deletedId !== ''}
      />
      <PublishedSheet communityId={communityId} onDismiss={hidePublished} visible={isPublished} />
    </>
  )
}

const styles = StyleSheet.create({
  bar: {gap: 8, padding: StyleConstants.SPACING},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING},
  newQuestion: {width: '80%'},
  row: {paddingVertical: 8},
})
