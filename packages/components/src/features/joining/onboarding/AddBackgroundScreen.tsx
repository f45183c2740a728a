import {useContext, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {ProfilePhotoSlot} from '@/features/account/editProfile/ProfilePhotoSlot'
import {profileLeaveTexts} from '@/features/account/leaveTexts'
import {selectActiveUserId} from '@/model/auth/authSelectors'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import {
  selectActiveUserAboutMe,
  selectActiveUserInterests,
  selectActiveUserProfilePhotoUri,
} from '@/model/auth/settings/userSettingsSelectors'
import {useTranslation} from '@/translations/useTranslation'
import {GandroContext} from '@/ui/flow/GandroContext'
import {StepIntro} from '@/ui/flow/StepIntro'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {ErrorMessage} from '@/ui/inputs/ErrorMessage'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {TestId} from '@/ui/testIds/TestId'
import type {NewMemberOnboardingData} from './NewMemberOnboardingContext'
import {NewMemberOnboardingStep} from './NewMemberOnboardingStep'
import {OnboardingNavContainer} from './OnboardingNavContainer'

const longInputProps = {autoCapitalize: 'sentences', autoCorrect: true, multiline: true} as const

export function AddBackgroundScreen() {
  const {t} = useTranslation()
  const {onNext} = useContext(GandroContext)
  const userId = useSelector(selectActiveUserId)
  const photoUri = useSelector(selectActiveUserProfilePhotoUri)
  const aboutMe = useSelector(selectActiveUserAboutMe)
  const interests = useSelector(selectActiveUserInterests)
  const [hasFailed, setHasFailed] = useState(false)
  const {guard, isSaving, setValue, submit, values} = useRecordForm({
    onSaveError: () => setHasFailed(true),
    record: {bio: aboutMe, goals: interests},
    save: async changes => {
      await UserSettingsFirebase.UpdateUserSettings(userId, changes)
      await onNext()
    },
  })

  return (
    <OnboardingNavContainer
      busy={isSaving}
      onNext={() => {
        setHasFailed(false)
        void submit()
      }}
      screen={NewMemberOnboardingStep.BACKGROUND}
      testIdNext={TestId.NewMember_AddBackground_Next}
    >
      <LeaveGuard {...guard} texts={profileLeaveTexts} />
      <StepIntro title={t('newMemberOnboardings:addBackground')}>
        {t('newMemberOnboardings:addBackgroundBody')}
      </StepIntro>
      <View style={styles.photo}>
        <ProfilePhotoSlot photoUri={photoUri} userId={userId} width={200} />
      </View>
      <NewZorviTextInput
        {...longInputProps}
        label={t('userProfile:aboutMe')}
        onChangeText={bio => setValue('bio', bio)}
        placeholder={t('userProfile:aboutMePlaceholder')}
        value={values?.bio}
      />
      <NewZorviTextInput
        {...longInputProps}
        label={t('userProfile:interests')}
        onChangeText={goals => setValue('goals', goals)}
        placeholder={t('userProfile:interestsPlaceholder')}
        value={values?.goals}
      />
      {hasFailed && <ErrorMessage isScrolledTo text={t('userProfile:unableToUpdateProfile')} />}
    </OnboardingNavContainer>
  )
}

AddBackgroundScreen.shouldShow = async ({showBackgroundStep}: NewMemberOnboardingData) =>
  showBackgroundStep

const styles = StyleSheet.create({photo: {alignItems: 'center'}})
