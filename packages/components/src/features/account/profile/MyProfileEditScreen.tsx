import Save from 'lucide-react-native/icons/save'
import {useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {
  selectActiveUserAboutMe,
  selectActiveUserFirstName,
  selectActiveUserInterests,
  selectActiveUserLastName,
  selectUserSettings,
  selectUserSettingsFetched,
} from '@/model/auth/settings/userSettingsSelectors'
import {refusalKey} from '@/model/data/calls/refusals'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {StickyBottomView} from '@/ui/layout/StickyBottomView'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {TestId} from '@/ui/testIds/TestId'
import {profileLeaveTexts} from '../leaveTexts'
import {nameLabelsFor} from '../nameLabels'
import {EditableProfilePhotos} from './EditableProfilePhotos'
import {type ProfileFields, toChangedSettings, validateProfile} from './profileFields'

const exampleLink = 'https://instagram.com/yourname'

const useStoredProfile = (): ProfileFields | undefined => {
  const bio = useSelector(selectActiveUserAboutMe)
  const firstName = useSelector(selectActiveUserFirstName)
  const goals = useSelector(selectActiveUserInterests)
  const isFetched = useSelector(selectUserSettingsFetched)
  const lastName = useSelector(selectActiveUserLastName)
  const profileLink = useSelector(selectUserSettings).profileLink ?? ''
  return isFetched ? {bio, firstName, goals, lastName, profileLink} : undefined
}

/** Edits the user's photos, names and description. */
export const MyProfileEditScreen = () => (
  <PureMyProfile
    fullName={useSelector(selectUserSettings).fullName}
    record={useStoredProfile()}
    userId={useSelector(selectActiveUserId)}
  />
)

type PureMyProfileProps = {
  fullName?: string
  /** Undefined while loading. */
  record: ProfileFields | undefined
  userId: string
}

export function PureMyProfile({fullName, record, userId}: PureMyProfileProps) {
  const logger = useLoggingService()
  const closeScreen = useCloseScreen()
  const {t} = useTranslation()
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [isLinkInvalid, setIsLinkInvalid] = useState(false)
  const {guard, isSaving, setValue, submit, values} = useRecordForm({
    onSaveError: error => {
      logger.logError(error, 'Error saving MyProfile')
      setAlert([
        t('userProfile:updateFailed'),
        t(refusalKey(error) ?? 'userProfile:updateFailedDescription'),
      ])
    },
    record,
    save: changed => {
      logger.logEvent(AnalyticsEvent.PROFILE_UPDATE, {context: 'profile'})
      const settings = toChangedSettings(changed, {...record, fullName})
      return UserSettingsFirebase.UpdateUserSettings(userId, settings)
    },
  })
  if (!values) return <View style={SharedStyles.screenContainer} />

  const save = async () => {
    Keyboard.dismiss()
    logger.logEvent(AnalyticsEvent.SUBMIT_START)
    const validationError = validateProfile(values)
    setIsLinkInvalid(validationError === 'link')
    if (validationError === 'link') setAlert([t('userProfile:invalidValue'), ' '])
    if (validationError === 'missingName') setAlert([t('userProfile:firstNameIsRequired'), ' '])
    if (validationError === 'name') {
      setAlert([t('userProfile:InvalidName'), t('userProfile:InvalidNameDescription')])
      // Clears names that contain only spaces, since they look empty.
      setValue('firstName', values.firstName.trim())
      setValue('lastName', values.lastName.trim())
    }
    if (validationError) return
    if (await submit()) closeScreen()
  }

  const labels = nameLabelsFor({...record, fullName})
  const input = (field: keyof ProfileFields) => ({
    editable: !isSaving,
    onChangeText: (text: string) => setValue(field, text),
    value: values[field],
  })
  return (
    <View style={SharedStyles.screenContainer}>
      <LeaveGuard {...guard} texts={profileLeaveTexts} />
      <MobileHeader left={<BackButton />} title={t('userProfile:editProfile')} />
      <ZorviScrollView
        contentContainerStyle={styles.content}
        keyboardOffset={120}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        testID={TestId.MyProfile_Scroll}
      >
        <EditableProfilePhotos />
        <NewZorviTextInput {...nameProps} {...input('firstName')} label={t(labels.firstName)} />
        <NewZorviTextInput {...nameProps} {...input('lastName')} label={t(labels.lastName)} />
        <NewZorviTextInput
          {...longProps}
          {...input('bio')}
          label={t('userProfile:aboutMe')}
          placeholder={t('userProfile:aboutMePlaceholder')}
          testID={TestId.MyProfile_AboutMeInput}
        />
        <NewZorviTextInput
          {...longProps}
          {...input('goals')}
          label={t('userProfile:interests')}
          placeholder={t('userProfile:interestsPlaceholder')}
        />
        <NewZorviTextInput
          {...input('profileLink')}
          autoCapitalize="none"
          error={isLinkInvalid && values.profileLink !== ''}
          keyboardType="url"
          label={t('shared:link')}
          placeholder={exampleLink}
          testID={TestId.MyProfile_ProfileLinkInput}
          textContentType="URL"
        />
      </ZorviScrollView>
      <StickyBottomView>
        <ZorviContainer maxWidth="xs" style={styles.bar}>
          <NewZorviButton
            IconLeft={Save}
            busy={isSaving}
            label={t('shared:save')}
            onPress={() => void save()}
            size="large"
            testID={TestId.MyProfile_Save}
          />
        </ZorviContainer>
      </StickyBottomView>
      <ZorviAlert text={alert} />
    </View>
  )
}

const nameProps = {
  autoCapitalize: 'words',
  autoComplete: 'off',
  textContentType: 'name',
} as const

const longProps = {autoCapitalize: 'sentences', autoCorrect: true, multiline: true} as const

const styles = StyleSheet.create({
  bar: {padding: StyleConstants.SPACING},
  content: {gap: StyleConstants.SPACING, padding: StyleConstants.SPACING, paddingBottom: 160},
})
