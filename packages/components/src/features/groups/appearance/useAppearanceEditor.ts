import {useNavigation} from '@react-navigation/native'
import {useEffect, useRef, useState} from 'react'
import {Platform, type TextInputInstance} from 'react-native'
import {useSelector} from 'react-redux'
import {useZorviConfig} from '@/config/ZorviConfigContext'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {refusalKey} from '@/model/data/calls/refusals'
import {
  type CommunitiesRootState,
  selectCommunitySettings,
} from '@/model/groups/communitiesSelectors'
import {isGroupNameTooShort} from '@/model/groups/nameRules'
import {
  findAppearanceChanges,
  type GroupAppearance,
  getAppearance,
  trimAppearance,
} from '@/model/groups/profile/appearanceRules'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useAfterNextRender} from '@/model/navigation/useAfterNextRender'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {GroupAppearanceFormState, useGroupAppearanceForm} from './GroupAppearanceFormContext'
import {isLinkTaken, useSaveAppearance} from './useSaveAppearance'

const {NAME_ERROR, OPEN, SAVING, UNKNOWN_ERROR, VANITY_URL_ALREADY_IN_USE} =
  GroupAppearanceFormState

type AppearanceValues = GroupAppearance & {isPrivate: boolean}

const usePreview = (communityId: string) => {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const {WEB_APP_DOMAIN} = useZorviConfig()
  return () => {
    logger.logEvent(AnalyticsEvent.GroupAppearance_Preview)
    if (Platform.OS === 'web') {
      // Uses the current origin, because the web app may be served from another host.
      const origin = globalThis.location?.origin ?? WEB_APP_DOMAIN
      navigation.goToExternalUri(origin + ZorviLinks.GroupPage(communityId))
    } else navigation.goToGroupPage(communityId)
  }
}

/** State of the group appearance form: its fields, validation and saving. */
export const useAppearanceEditor = (
  communityId: string,
  profile: CommunityProfileRecord,
  /** Scrolls the name field into view, with its title and hint. */
  scrollToName: () => void,
) => {
  const logger = useLoggingService()
  const closeScreen = useCloseScreen()
  const afterNextRender = useAfterNextRender()
  const screen = useNavigation()
  const preview = usePreview(communityId)
  const save = useSaveAppearance(communityId)
  const {t} = useTranslation()
  const [{hasChanges, uiState}, setEditor] = useGroupAppearanceForm()
  const [alertText, setAlertText] = useState<readonly string[] | null>(null)
  const linkInput = useRef<TextInputInstance>(null)
  const nameInput = useRef<TextInputInstance>(null)

  // Settings are only loaded for the active group. For others, reads the copy in the profile.
  const isStoredPrivate = useSelector(
    (state: CommunitiesRootState) =>
      selectCommunitySettings(state)[communityId]?.isPrivate ?? profile.isPrivate ?? false,
  )
  const setUiState = (state: GroupAppearanceFormState) =>
    setEditor(editor => ({...editor, uiState: state}))

  const stored: AppearanceValues = {...getAppearance(profile), isPrivate: isStoredPrivate}
  const form = useRecordForm({
    onSaveError: error => {
      if (isLinkTaken(error)) {
        setUiState(VANITY_URL_ALREADY_IN_USE)
        // Scrolls to the field if it is off screen, so that the user sees its error.
        linkInput.current?.focus()
        return
      }
      setAlertText([
        t('shared:genericErrorShort'),
        t(refusalKey(error) ?? 'groupAppearance:saveFailed'),
      ])
      setUiState(UNKNOWN_ERROR)
    },
    record: stored,
    save: ({isPrivate}, values, asRead) =>
      save(
        findAppearanceChanges(trimAppearance(values), profile),
        isPrivate,
        getAppearance(asRead),
      ),
  })
  const {isPrivate, ...fields} = form.values ?? stored
  const changes = findAppearanceChanges(trimAppearance(fields), profile)
  // After a failed save the user can retry, even if the stored profile already has their changes.
  const isChanged =
    Object.keys(changes).length > 0 || isPrivate !== isStoredPrivate || form.hasSaveFailed
  useEffect(() => setEditor(editor => ({...editor, hasChanges: isChanged})), [isChanged, setEditor])

  const validateForm = () => {
    const isValid =
      fields.communityName.trim() === stored.communityName.trim() ||
      !isGroupNameTooShort(fields.communityName)
    if (!isValid) {
      setUiState(NAME_ERROR)
      scrollToName()
      nameInput.current?.focus()
    }
    return isValid
  }

  const saveCommunity = async ({showPreview = false} = {}) => {
    if (!validateForm()) return
    setUiState(SAVING)
    if (!(await form.submit())) return
    setUiState(OPEN)
    logger.logEvent(AnalyticsEvent.COMMUNITY_PROFILE_UPDATED)
    if (!showPreview) closeScreen()
    // No preview if the user has left the screen during the save.
    else afterNextRender(() => screen.isFocused() && preview())
  }

  return {
    alertText,
    setField: (field: keyof GroupAppearance) => (value: string) => form.setValue(field, value),
    /** Ignores changes that only add spaces at the start or end. */
    guard: {...form.guard, hasUnsavedChanges: form.guard.hasUnsavedChanges && isChanged},
    hasChanges,
    hasLinkError: uiState === VANITY_URL_ALREADY_IN_USE,
    hasNameError: uiState === NAME_ERROR,
    isPrivate,
    isSaving: form.isSaving,
    linkInput,
    nameInput,
    saveCommunity,
    setIsPrivate: (value: boolean) => form.setValue('isPrivate', value),
    fields,
  }
}
