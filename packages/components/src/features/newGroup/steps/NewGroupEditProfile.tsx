import User from 'lucide-react-native/icons/user'
import {useContext, useEffect, useRef, useState} from 'react'
import {Keyboard, StyleSheet, type TextInputInstance, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ProfilePhotoSlot} from '@/features/account/editProfile/ProfilePhotoSlot'
import {EmailTextInput} from '@/features/auth/login/email/EmailTextInput'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {isEmailAddress} from '@/model/auth/isEmailAddress'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {selectActiveUserProfilePhotoUri} from '@/model/auth/settings/userSettingsSelectors'
import {ActiveCommunityChanged} from '@/model/groups/groupsActions'
import type {UploadResult} from '@/model/media/upload/uploadRecords'
import {ResolveFirstAndLastName} from '@/model/members/nameHelpers'
import {IsValidName} from '@/model/members/personName'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {StepIntro} from '@/ui/flow/StepIntro'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {ErrorMessage} from '@/ui/inputs/ErrorMessage'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {DismissKeyboard} from '@/ui/keyboard/DismissKeyboard'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TestId} from '@/ui/testIds/TestId'
import {type NewGroupFlowState, useNewGroupFlowState} from '../NewGroupFlowContext'
import {NewGroupFlowSteps} from '../NewGroupFlowSteps'
import {NewGroupNavContainer} from '../NewGroupNavContainer'

type Profile = Pick<NewGroupFlowState, 'email' | 'fullName'>
type ProfileError = 'emailError' | 'nameError' | 'photoError' | 'submitError'

const validateProfile = ({email, fullName}: Profile): ProfileError | undefined => {
  if (!IsValidName(fullName)) return 'nameError'
  return isEmailAddress(email) ? undefined : 'emailError'
}

/** Asks the founder for a name and an e-mail address. The photo is optional. */
export function NewGroupEditProfile() {
  const {t} = useTranslation()
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const {onNext} = useContext(GandroContext)
  const [{email, fullName}] = useNewGroupFlowState()
  const photoUri = useSelector(selectActiveUserProfilePhotoUri)
  const userId = useSelector(selectActiveUserId)
  const emailInput = useRef<TextInputInstance>(null)
  const photoUpload = useRef<Promise<UploadResult>>(undefined)
  const [isBusy, setIsBusy] = useState(false)
  const [profileError, setProfileError] = useState<ProfileError>()

  useEffect(() => void dispatch(ActiveCommunityChanged('')), [dispatch])

  const form = useRecordForm<Profile>({
    onSaveError: error => {
      logger.logError(error, 'failed to update user settings')
      setProfileError('submitError')
    },
    record: {email, fullName},
    save: changes => {
      const name = changes.fullName?.trim()
      const [firstName, lastName] = ResolveFirstAndLastName(name)
      return UserSettingsFirebase.UpdateUserSettings(userId, {
        ...(changes.email && {email: changes.email.trim()}),
        ...(name && {firstName, fullName: name, lastName}),
      })
    },
  })
  const entered = form.values ?? {email, fullName}

  const waitForPhoto = async () => {
    const upload = photoUpload.current
    photoUpload.current = undefined
    if (!upload || (await upload).success) return true
    logger.logError(new Error('The upload failed'), 'failed to upload profile photo')
    return false
  }

  const submit = async () => {
    if (isBusy) return
    Keyboard.dismiss()
    const profile = {email: entered.email.trim(), fullName: entered.fullName.trim()}
    const nextError = validateProfile(profile)
    setProfileError(nextError)
    if (nextError) return
    setIsBusy(true)
    // After a failed photo upload, pressing the button again continues without the photo.
    if (!(await waitForPhoto())) setProfileError('photoError')
    else if (await form.submit()) await onNext()
    setIsBusy(false)
  }

  return (
    <NewGroupNavContainer
      busy={isBusy}
      onNext={() => void submit()}
      screen={NewGroupFlowSteps.EDIT_PROFILE}
      testIdNext={TestId.NewGroup_ProfileSubmit}
      testIdScroll={TestId.NewGroup_ProfileScroll}
    >
      <DismissKeyboard>
        <View style={styles.content}>
          <StepIntro title={t('newGroup:step1Title')}>{t('newGroup:step1Instructions')}</StepIntro>
          <View style={styles.photo}>
            <ProfilePhotoSlot
              onUploadStart={(_picture, upload) => {
                photoUpload.current = upload
              }}
              photoUri={photoUri}
              userId={userId}
              width={250}
            />
            <ProfileErrorMessage type="photoError" profileError={profileError} />
          </View>
          <NewZorviTextInput
            LeftIcon={User}
            autoCapitalize="words"
            autoComplete="off"
            editable={!isBusy}
            error={profileError === 'nameError'}
            label={t('userProfile:fullName')}
            onChangeText={text => form.setValue('fullName', text)}
            onSubmitEditing={() => emailInput.current?.focus()}
            returnKeyType="done"
            submitBehavior="submit"
            testID="user-full-name-field"
            value={entered.fullName}
          />
          <ProfileErrorMessage type="nameError" profileError={profileError} />
          <EmailTextInput
            editable={!isBusy}
            error={profileError === 'emailError'}
            onChangeText={text => form.setValue('email', text)}
            onSubmitEditing={() => void submit()}
            ref={emailInput}
            returnKeyType="done"
            testID={TestId.NewGroup_EmailInput}
            value={entered.email}
          />
          <ProfileErrorMessage type="emailError" profileError={profileError} />
          <ProfileErrorMessage type="submitError" profileError={profileError} />
        </View>
      </DismissKeyboard>
      <LeaveGuard {...form.guard} />
    </NewGroupNavContainer>
  )
}

NewGroupEditProfile.shouldShow = async ({email, fullName}: NewGroupFlowState) => !email || !fullName

function ProfileErrorMessage({
  type,
  profileError,
}: {
  type: ProfileError
  profileError: ProfileError | undefined
}) {
  const {t} = useTranslation()
  return type === profileError ? <ErrorMessage isScrolledTo text={t(`newGroup:${type}`)} /> : null
}

const styles = StyleSheet.create({
  content: {gap: StyleConstants.SPACING},
  photo: {alignItems: 'center', gap: 8},
})
