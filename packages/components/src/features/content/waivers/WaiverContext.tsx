import {createContext, type ReactNode, useContext, useEffect, useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {type ESignDocument, isSameText, waiverTitle} from '@/model/content/waivers/waiverRecords'
import {
  findUnsigned,
  selectAllGroupESignDocuments,
  selectESignatureSummaryForActiveUser,
} from '@/model/content/waivers/waiverSelectors'
import {WaiversFirebase} from '@/model/content/waivers/WaiversFirebase'
import {refusalKey} from '@/model/data/calls/refusals'
import {getErrorCode} from '@/model/data/getErrorCode'
import type {CommunityProfileRecord} from '@/model/groups/profile/communityProfileRecord'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'

export enum WaiverUiState {
  IDLE = 0,
  /** The user has closed the waiver, and is asked whether to leave the group. */
  CANCEL_START = 1,
  SAVING_CONSENT = 2,
  ERROR = 3,
}

type WaiverSigning = {
  communityProfile: CommunityProfileRecord | null
  consent: boolean
  document: ESignDocument | null
  /** The message in the state ERROR. */
  failureKey: TextKey
  /** The text has changed while the user was signing it. */
  hasTextChanged: boolean
  setUiState: (uiState: WaiverUiState) => void
  /** Resolves to whether the shown text has been signed. */
  sign: () => Promise<boolean>
  /** Undefined until the document has loaded. */
  title?: string
  toggleConsent: () => void
  uiState: WaiverUiState
}

export const WaiverContext = createContext<WaiverSigning | null>(null)

export const useWaiver = () => {
  const signing = useContext(WaiverContext)
  if (!signing) throw new Error('useWaiver must be used inside a WaiverContextProvider')
  return signing
}

const useDocumentToSign = (communityProfile: CommunityProfileRecord | null) => {
  const dispatch = useAppDispatch()
  const communityId = communityProfile?.communityId ?? ''
  const documents = useSelector(selectAllGroupESignDocuments)[communityId]
  const summary = useSelector(selectESignatureSummaryForActiveUser)
  useEffect(() => {
    dispatch(WaiversFirebase.GroupESignDocumentListener(communityId))
  }, [communityId, dispatch])
  const [unsignedId] = findUnsigned({documents, profile: communityProfile, summary})
  return documents?.[unsignedId ?? Object.keys(documents)[0] ?? ''] ?? null
}

/** Outdated app versions are rejected with the same error code, but have a `refusalKey`. */
const isOutdatedTextError = (error: unknown) =>
  getErrorCode(error).endsWith('failed-precondition') && !refusalKey(error)

type WaiverContextProviderProps = {
  children: ReactNode
  communityProfile: CommunityProfileRecord | null
}

/** State of signing a waiver. The user's consent applies only to the text that was shown. */
export function WaiverContextProvider({children, communityProfile}: WaiverContextProviderProps) {
  const logger = useLoggingService()
  const {t} = useTranslation()
  const document = useDocumentToSign(communityProfile)
  const [acceptedText, setAcceptedText] = useState<ESignDocument | null>(null)
  const [outdatedText, setOutdatedText] = useState<ESignDocument | null>(null)
  const [savedText, setSavedText] = useState<ESignDocument | null>(null)
  const [failureKey, setFailureKey] = useState<TextKey>('waiverCollections:saveError')
  const [uiState, setUiState] = useState(WaiverUiState.IDLE)

  const consent = document !== null && acceptedText !== null && isSameText(acceptedText, document)
  // After signing, the screen stays busy until it is replaced. If the text has changed since, it must be
  // signed again.
  const mustSignAgain = savedText !== null && !isSameText(savedText, document)
  const shownState =
    uiState === WaiverUiState.SAVING_CONSENT && mustSignAgain ? WaiverUiState.IDLE : uiState

  const toggleConsent = () => {
    if (!document || shownState === WaiverUiState.SAVING_CONSENT) return
    logger.logEvent(AnalyticsEvent.ESIGN_TOGGLE_CONSENT, {consent: !consent})
    setAcceptedText(consent ? null : document)
  }

  const sign = async () => {
    logger.logEvent(AnalyticsEvent.ESIGN_CONTINUE, {consent})
    if (!document || !consent) return false
    const communityId = communityProfile?.communityId ?? ''
    setUiState(WaiverUiState.SAVING_CONSENT)
    setSavedText(null)
    try {
      await WaiversFirebase.SaveESignature(communityId, document, logger)
      setSavedText(document)
      return true
    } catch (error) {
      if (isOutdatedTextError(error)) {
        setAcceptedText(null)
        setOutdatedText(document)
        setUiState(WaiverUiState.IDLE)
        return false
      }
      const {documentId} = document
      logger.logError(error, 'failed to save e-signature', {communityId, documentId})
      setFailureKey(refusalKey(error) ?? 'waiverCollections:saveError')
      setUiState(WaiverUiState.ERROR)
      return false
    }
  }

  return (
    <WaiverContext
      value={{
        communityProfile,
        consent,
        document,
        failureKey,
        hasTextChanged: !consent && (acceptedText ?? outdatedText) !== null,
        setUiState,
        sign,
        title: document ? waiverTitle(document, t('shared:waiver')) : undefined,
        toggleConsent,
        uiState: shownState,
      }}
    >
      {children}
    </WaiverContext>
  )
}
