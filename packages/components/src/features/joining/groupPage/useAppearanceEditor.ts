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
  shownAppearance,
  trimAppearance,
} from '@/model/groups/profile/appearanceRules'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useOnceDrawn} from '@/model/navigation/useOnceDrawn'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {GroupAppearanceFormState, useGroupAppearanceForm} from './GroupAppearanceFormContext'
import {useSaveAppearance} from './useSaveAppearance'

const {NAME_ERROR, OPEN, SAVING, UNKNOWN_ERROR, VANITY_URL_ALREADY_IN_USE} =
  GroupAppearanceFormState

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
  const onceDrawn = useOnceDrawn()
  const screen = useNavigation()
  const preview = usePreview(communityId)
  const save = useSaveAppearance(communityId)
  const {t} = useTranslation()
  const [{hasChanges, uiState}, setEditor] = useGroupAppearanceForm()
  const [entered, setEntered] = useState<Partial<GroupAppearance>>({})
  /** What stood in the fields when something was entered there: another leader may save meanwhile. */
  const [enteredOver, setEnteredOver] = useState<Partial<GroupAppearance>>({})
  const [privateChoice, setPrivateChoice] = useState<boolean>()
  const [alertText, setAlertText] = useState<readonly string[] | null>(null)
  const linkInput = useRef<TextInputInstance>(null)
  const nameInput = useRef<TextInputInstance>(null)

  // A group that is not the active one has no settings here; its profile repeats this one.
  const isStoredPrivate = useSelector(
    (state: CommunitiesRootState) =>
      selectCommunitySettings(state)[communityId]?.isPrivate ?? profile.isPrivate ?? false,
  )
  const isPrivate = privateChoice ?? isStoredPrivate
  const shown = shownAppearance(profile, entered)
  const changes = findAppearanceChanges(trimAppearance(shown), profile)
  const isChanged = Object.keys(changes).length > 0 || isPrivate !== isStoredPrivate
  useEffect(() => setEditor(editor => ({...editor, hasChanges: isChanged})), [isChanged, setEditor])

  const setUiState = (state: GroupAppearanceFormState) =>
    setEditor(editor => ({...editor, uiState: state}))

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
    const changedPrivate = isPrivate === isStoredPrivate ? undefined : isPrivate
    const read = shownAppearance(profile, enteredOver)
    const result = await save(changes, changedPrivate, read).catch((error: unknown) => {
      // They know now what another leader wrote, or it is their own, and only the answer got lost.
      setEnteredOver({})
      setAlertText([
        t('shared:genericErrorShort'),
        t(refusalKey(error) ?? 'groupAppearance:saveFailed'),
      ])
      return UNKNOWN_ERROR
    })
    setUiState(result)
    // The field may lie out of sight, and its error with it.
    if (result === VANITY_URL_ALREADY_IN_USE) linkInput.current?.focus()
    if (result !== OPEN) return
    logger.logEvent(AnalyticsEvent.COMMUNITY_PROFILE_UPDATED)
    // From here on the fields follow the stored profile again.
    setEntered({})
    setEnteredOver({})
    setPrivateChoice(undefined)
    if (!showPreview) closeScreen()
    // Whoever has left during the save looks at something else by now.
    else onceDrawn(() => screen.isFocused() && preview())
  }

  // The profile may still show for a moment what was refused.
  const wasRefused = uiState === UNKNOWN_ERROR || uiState === VANITY_URL_ALREADY_IN_USE
  return {
    alertText,
    enter: (field: keyof GroupAppearance) => (value: string) => {
      // What was put back is no change: it must not undo another leader's later on.
      const stored = shownAppearance(profile, {})[field]
      const isStored = value === stored
      setEnteredOver(({[field]: over = stored, ...others}) =>
        isStored ? others : {...others, [field]: over},
      )
      setEntered(({[field]: _, ...others}) => (isStored ? others : {...others, [field]: value}))
    },
    hasChanges,
    /** Something that was entered here would be lost. */
    hasEntries:
      (isChanged || wasRefused) && (privateChoice !== undefined || Object.keys(entered).length > 0),
    hasLinkError: uiState === VANITY_URL_ALREADY_IN_USE,
    hasNameError: uiState === NAME_ERROR,
    isPrivate,
    isSaving: uiState === SAVING,
    linkInput,
    nameInput,
    saveCommunity,
    setIsPrivate: (isOn: boolean) => setPrivateChoice(isOn === isStoredPrivate ? undefined : isOn),
    shown,
  }
}
