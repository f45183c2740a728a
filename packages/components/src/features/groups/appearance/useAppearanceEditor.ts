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
      // This page is the web app, wherever it is served from.
      const origin = globalThis.location?.origin ?? WEB_APP_DOMAIN
      navigation.goToExternalUri(origin + ZorviLinks.GroupPage(communityId))
    } else navigation.goToGroupPage(communityId)
  }
}

/** What a leader has entered so far, and how it is saved. */
export const useAppearanceEditor = (
  communityId: string,
  profile: CommunityProfileRecord,
  /** Brings the name and what is said of it into view. */
  showName: () => void,
) => {
  const logger = useLoggingService()
  const closeScreen = useCloseScreen()
  const onceDrawn = useAfterNextRender()
  const screen = useNavigation()
  const preview = usePreview(communityId)
  const save = useSaveAppearance(communityId)
  const {t} = useTranslation()
  const [{hasChanges, uiState}, setEditor] = useGroupAppearanceForm()
  const [alertText, setAlertText] = useState<readonly string[] | null>(null)
  const linkInput = useRef<TextInputInstance>(null)
  const nameInput = useRef<TextInputInstance>(null)

  // A group that is not the active one has no settings here; its profile repeats this one.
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
        // The field may lie out of sight, and its error with it.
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
  const {isPrivate, ...shown} = form.values ?? stored
  const changes = findAppearanceChanges(trimAppearance(shown), profile)
  // Whoever is told to try again can, also when the record shows their change by now.
  const isChanged =
    Object.keys(changes).length > 0 || isPrivate !== isStoredPrivate || form.hasSaveFailed
  useEffect(() => setEditor(editor => ({...editor, hasChanges: isChanged})), [isChanged, setEditor])

  const validateForm = () => {
    const isValid = !isGroupNameTooShort(shown.communityName)
    if (!isValid) {
      setUiState(NAME_ERROR)
      showName()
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
    // Whoever has left during the save looks at something else by now.
    else onceDrawn(() => screen.isFocused() && preview())
  }

  return {
    alertText,
    enter: (field: keyof GroupAppearance) => (value: string) => form.setValue(field, value),
    /** A space behind a text is none to save, and none to lose. */
    guard: {...form.guard, hasUnsavedChanges: form.guard.hasUnsavedChanges && isChanged},
    hasChanges,
    hasLinkError: uiState === VANITY_URL_ALREADY_IN_USE,
    hasNameError: uiState === NAME_ERROR,
    isPrivate,
    isSaving: form.isSaving,
    linkInput,
    nameInput,
    saveCommunity,
    setIsPrivate: (isOn: boolean) => form.setValue('isPrivate', isOn),
    shown,
  }
}
