import {useEffect, useEffectEvent, useRef, useState} from 'react'
import {Keyboard, StyleSheet, type TextInputInstance, View} from 'react-native'
import {EditUserProfileMode, EditUserProfileState} from '@/model/account/editUserProfileState'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {UserSettingsFirebase} from '@/model/auth/settings/UserSettingsFirebase'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {TranslatedMarkup} from '@/translations/TranslatedMarkup'
import {useTranslation} from '@/translations/useTranslation'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {ErrorMessage} from '@/ui/inputs/ErrorMessage'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {profileLeaveTexts} from '../leaveTexts'
import {nameLabelsFor} from '../nameLabels'
import {checkNames, EditUserProfileError, toSettings, trimTexts} from './profileForm'
import {ProfilePhotoSlot} from './ProfilePhotoSlot'

export type PureEditUserProfileProps = {
  communityProfile?: CommunityProfileRecord
  /** Hides the description and the interests. */
  hideLongFormFields?: boolean
  initialFirstName: string
  initialLastName: string
  mode: EditUserProfileMode
  /** Called after saving. */
  onSuccess: () => Promise<unknown>
  setState: (state: EditUserProfileState) => void
  state: EditUserProfileState
  userBio: string
  userFullName?: string
  userGoals: string
  userId: string
  userProfilePhotoUri: string
}

const loggedContexts = {
  [EditUserProfileMode.EXPRESS_INTEREST]: 'interested',
  [EditUserProfileMode.NEW_MEMBER_ONBOARDING]: 'onboarding',
  [EditUserProfileMode.REGISTRATION]: 'registration',
}

/** Follows the stored value until the user edits the field. */
const useDraft = (stored: string) => {
  const [typed, setTyped] = useState<string>()
  return [typed ?? stored, setTyped] as const
}

export function PureEditUserProfile({
  communityProfile,
  hideLongFormFields = false,
  initialFirstName,
  initialLastName,
  mode,
  onSuccess,
  setState,
  state,
  userBio,
  userFullName,
  userGoals,
  userId,
  userProfilePhotoUri,
}: PureEditUserProfileProps) {
  const {t} = useTranslation()
  const logger = useLoggingService()
  const [aboutMe, setAboutMe] = useDraft(userBio)
  const [firstName, setFirstName] = useDraft(initialFirstName)
  const [interests, setInterests] = useDraft(userGoals)
  const [lastName, setLastName] = useDraft(initialLastName)
  const [error, setError] = useState<EditUserProfileError>(EditUserProfileError.NONE)
  const firstNameInput = useRef<TextInputInstance>(null)
  const lastNameInput = useRef<TextInputInstance>(null)
  const aboutMeInput = useRef<TextInputInstance>(null)
  const isSaving = useRef(false)
  const isEdited =
    aboutMe !== userBio ||
    firstName !== initialFirstName ||
    interests !== userGoals ||
    lastName !== initialLastName
  const labels = nameLabelsFor({
    firstName: initialFirstName,
    fullName: userFullName,
    lastName: initialLastName,
  })

  const updateState = useEffectEvent(() => {
    if (isSaving.current) return
    const isPopulated = [aboutMe, firstName, interests, lastName].some(Boolean)
    setState(isPopulated ? EditUserProfileState.POPULATED : EditUserProfileState.EMPTY)
  })
  useEffect(() => updateState(), [aboutMe, firstName, interests, lastName])

  const fail = (reason: EditUserProfileError) => {
    setError(reason)
    setState(EditUserProfileState.SUBMIT_FAILURE)
  }

  const save = useEffectEvent(async () => {
    const texts = trimTexts({aboutMe, firstName, interests, lastName})
    // Unedited fields stay undefined, so that they still follow the record if saving fails.
    for (const setText of [setAboutMe, setFirstName, setInterests, setLastName]) {
      setText(typed => typed?.trim())
    }
    setError(EditUserProfileError.NONE)
    Keyboard.dismiss()

    const nameError = checkNames(texts)
    if (nameError !== EditUserProfileError.NONE) {
      fail(nameError)
      const isFirstName = nameError === EditUserProfileError.INVALID_FIRST_NAME
      const invalidInput = isFirstName ? firstNameInput : lastNameInput
      invalidInput.current?.focus()
      return
    }
    logger.logEvent(AnalyticsEvent.PROFILE_UPDATE, {context: loggedContexts[mode]})
    isSaving.current = true
    try {
      // Waits for the response: an error couldn't be shown after the flow has continued.
      await UserSettingsFirebase.UpdateUserSettings(
        userId,
        toSettings(texts, {
          hasLongFormFields: !hideLongFormFields,
          stored: {
            aboutMe: userBio,
            firstName: initialFirstName,
            fullName: userFullName,
            interests: userGoals,
            lastName: initialLastName,
          },
        }),
      )
      await onSuccess()
      setState(EditUserProfileState.POPULATED)
    } catch {
      fail(EditUserProfileError.SERVER_ERROR)
    }
    isSaving.current = false
  })
  useEffect(() => {
    // oxlint-disable-next-line react/set-state-in-effect -- the flow's button submits by setting this state
    if (state === EditUserProfileState.SUBMIT_START) void save()
  }, [state])

  return (
    <View style={styles.form}>
      {mode === EditUserProfileMode.EXPRESS_INTEREST && (
        <LeaveGuard
          hasUnsavedChanges={isEdited}
          isSaving={state === EditUserProfileState.SUBMIT_START}
          texts={profileLeaveTexts}
        />
      )}
      {mode === EditUserProfileMode.EXPRESS_INTEREST && (
        <ZorviTypography style={styles.wide}>
          <TranslatedMarkup
            components={{bold: <ZorviTypography variant="body1-semibold" />}}
            i18nKey="userProfile:requestedToJoinText"
            values={{communityName: communityProfile?.communityName ?? ''}}
          />
        </ZorviTypography>
      )}
      <ProfilePhotoSlot iconSize={24} photoUri={userProfilePhotoUri} userId={userId} width="60%" />
      {error === EditUserProfileError.SERVER_ERROR && (
        <ErrorMessage text={t('userProfile:unableToUpdateProfile')} />
      )}
      <View style={styles.wide}>
        <NewZorviTextInput
          {...nameInputProps}
          error={error === EditUserProfileError.INVALID_FIRST_NAME && t('userProfile:invalidName')}
          label={t(labels.firstName)}
          onChangeText={setFirstName}
          onSubmitEditing={() => lastNameInput.current?.focus()}
          ref={firstNameInput}
          returnKeyType="next"
          testID="first-name-input"
          value={firstName}
        />
      </View>
      <View style={styles.wide}>
        <NewZorviTextInput
          {...nameInputProps}
          error={error === EditUserProfileError.INVALID_LAST_NAME && t('userProfile:invalidName')}
          label={t(labels.lastName)}
          onChangeText={setLastName}
          onSubmitEditing={() => {
            if (hideLongFormFields) setState(EditUserProfileState.SUBMIT_START)
            else aboutMeInput.current?.focus()
          }}
          ref={lastNameInput}
          returnKeyType="done"
          testID="last-name-input"
          value={lastName}
        />
      </View>
      {!hideLongFormFields && (
        <>
          <View style={styles.wide}>
            <NewZorviTextInput
              {...longInputProps}
              label={t('userProfile:aboutMe')}
              onChangeText={setAboutMe}
              placeholder={t('userProfile:aboutMePlaceholder')}
              ref={aboutMeInput}
              testID="about-me-input"
              value={aboutMe}
            />
          </View>
          <View style={styles.wide}>
            <NewZorviTextInput
              {...longInputProps}
              label={t('userProfile:interests')}
              onChangeText={setInterests}
              placeholder={t('userProfile:interestsPlaceholder')}
              testID="interests-input"
              value={interests}
            />
          </View>
        </>
      )}
    </View>
  )
}

const nameInputProps = {
  autoCapitalize: 'words',
  autoComplete: 'off',
  textContentType: 'name',
} as const

const longInputProps = {
  autoCapitalize: 'sentences',
  autoCorrect: true,
  multiline: true,
} as const

const styles = StyleSheet.create({
  form: {alignItems: 'center', gap: StyleConstants.SPACING},
  wide: {width: '100%'},
})
