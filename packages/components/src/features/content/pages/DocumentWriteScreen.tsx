import {useRoute} from '@react-navigation/native'
import FileText from 'lucide-react-native/icons/file-text'
import Link from 'lucide-react-native/icons/link'
import {useEffect, useRef, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {useSelector} from 'react-redux'
import {EditableImage} from '@/features/media/editableImage/EditableImage'
import {usePermissionGate} from '@/features/roles/usePermissionGate'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {randomUuid} from '@/model/device/randomUuid'
import {useNetworks} from '@/model/auth/settings/useNetworks'
import {
  type DocumentsRootState,
  selectIsPageMissing,
  selectOnePage,
} from '@/model/content/pages/documentsSlice'
import type {PageRecord} from '@/model/content/pages/pageRecord'
import {isWebAddress, addScheme} from '@/model/content/webAddress'
import {refusalKey} from '@/model/data/calls/refusals'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import type {RouteOf} from '@/model/navigation/screenTable'
import {useCloseScreen} from '@/model/navigation/useCloseScreen'
import {useAfterNextRender} from '@/model/navigation/useAfterNextRender'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {CloseButton} from '@/ui/buttons/CloseButton'
import {ConfirmButton} from '@/ui/buttons/ConfirmButton'
import {LeaveGuard} from '@/ui/forms/LeaveGuard'
import {useRecordForm} from '@/ui/forms/useRecordForm'
import {NewZorviTextInput} from '@/ui/inputs/NewZorviTextInput'
import {BackButton} from '@/ui/layout/header/BackButton'
import {MobileHeader} from '@/ui/layout/header/MobileHeader'
import {DeletedNote} from '@/ui/layout/notes/DeletedNote'
import {LoadingScreen} from '@/ui/layout/notes/LoadingScreen'
import {SharedStyles} from '@/ui/layout/SharedStyles'
import {ZorviContainer} from '@/ui/layout/ZorviContainer'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviAlert} from '@/ui/overlays/dialogs/ZorviAlert'
import {AudienceMenu} from '../AudienceMenu'
import {DocumentsFirebase} from './DocumentsFirebase'

type PageForm = {
  body: string
  heroImageUrl: string
  link: string
  networkId: string
  title: string
}

const leaveTexts = {
  body: 'pages:leaveBody',
  leave: 'shared:leave',
  stay: 'shared:stay',
  title: 'pages:leaveTitle',
} as const

const maxTitleLength = 80
const maxLinkLength = 4000

const toForm = (page: PageRecord): PageForm => ({
  body: page.body ?? '',
  heroImageUrl: page.heroImageUrl ?? '',
  link: page.link ?? '',
  networkId: page.networkId ?? '',
  title: page.title ?? '',
})

const useSavePage = (pageId: string) => {
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const communityId = useSelector(selectActiveCommunityId)
  // The same id for each attempt, so that a retry doesn't create a second page.
  const [newId] = useState(randomUuid)
  return async (changes: Partial<PageForm>, _: PageForm, baseValues: PageForm) => {
    const {link, networkId, title, ...changedFields} = changes
    const fields = {
      ...changedFields,
      // The field adds the scheme on blur, which may not have happened yet.
      ...(link !== undefined && {link: addScheme(link)}),
      ...(title !== undefined && {title: title.trim()}),
    }
    const audience = networkId ? {communityId: null, networkId} : {communityId, networkId: null}
    if (pageId) {
      const updates = {...fields, ...(networkId !== undefined && audience)}
      await DocumentsFirebase.Update(pageId, updates, baseValues)
      logger.logEvent(AnalyticsEvent.DOCUMENT_UPDATE_COMPLETE, {documentId: pageId})
      void dispatch(IncrementUserInteraction('Document_UpdateComplete'))
      return
    }
    await dispatch(DocumentsFirebase.Create(newId, {...toForm({}), ...fields, ...audience}))
    logger.logEvent(AnalyticsEvent.DOCUMENT_CREATE)
  }
}

export function DocumentAddScreen() {
  return <EditPage pageId="" />
}

export function DocumentWriteScreen() {
  const dispatch = useAppDispatch()
  const {pageId} = useRoute<RouteOf<'DocumentWriteScreen'>>().params
  useEffect(() => {
    dispatch(DocumentsFirebase.attachOneDocumentListener(pageId))
  }, [dispatch, pageId])
  return <EditPage pageId={pageId} />
}

function EditPage({pageId}: {pageId: string}) {
  const logger = useLoggingService()
  const closeScreen = useCloseScreen()
  const afterNextRender = useAfterNextRender()
  const networks = useNetworks()
  const page = useSelector((state: DocumentsRootState) => selectOnePage(state, pageId))
  const isMissing = useSelector((state: DocumentsRootState) => selectIsPageMissing(state, pageId))
  const communityId = useSelector(selectActiveCommunityId)
  const mayWrite = useHasRolePermission({communityId, permission: 'pagesWrite'})
  const accessNote = usePermissionGate(communityId, mayWrite || !!networks[page?.networkId ?? ''])
  const {t} = useTranslation()
  const [alert, setAlert] = useState<readonly string[] | null>(null)
  const [isTitleMissing, setIsTitleMissing] = useState(false)
  const [isUploading, setIsUploading] = useState(false)
  const [isSavePending, setIsSavePending] = useState(false)
  const form = useRecordForm<PageForm>({
    isGone: isMissing,
    onSaveError: error => {
      logger.logError(error, 'failed to save document', {pageId})
      setAlert([t('pages:saveFailed'), t(refusalKey(error) ?? 'pages:saveFailedBody')])
    },
    record: page || !pageId ? toForm(page ?? {}) : undefined,
    save: useSavePage(pageId),
  })
  const {guard, hasChanges, isSaving, setValue, submit, values} = form
  const isEdited = guard.hasUnsavedChanges || isUploading
  const isLinkValid = !values?.link || isWebAddress(addScheme(values.link))

  const save = async () => {
    if (!values) return
    if (!values.title.trim() || !isLinkValid) {
      setIsTitleMissing(!values.title.trim())
      // The error for the link is shown below its field.
      setAlert([t('shared:checkYourEntries'), t('pages:requiredFields')])
      return
    }
    if (await submit()) closeScreen()
  }
  // If a photo is uploading, saving waits for it.
  const endUpload = (isUploaded: boolean) => {
    setIsUploading(false)
    if (!isSavePending) return
    setIsSavePending(false)
    if (isUploaded) afterNextRender(() => void save())
    // The error below the photo may be out of view.
    else setAlert([t('pages:saveFailed'), t('shared:uploadError')])
  }
  // A running upload calls the function of the render in which it started.
  const latestEndUpload = useRef(endUpload)
  useEffect(() => {
    latestEndUpload.current = endUpload
  })

  return (
    <View style={SharedStyles.screenContainer}>
      <LeaveGuard
        {...guard}
        hasUnsavedChanges={isEdited}
        onAsk={() => setIsSavePending(false)}
        texts={leaveTexts}
      />
      <MobileHeader
        left={isEdited ? <CloseButton /> : <BackButton />}
        maxWidth={StyleConstants.COLUMN}
        right={
          <ConfirmButton
            onPress={() => (isUploading ? setIsSavePending(true) : void save())}
            showActivityIndicator={isSaving || isSavePending}
            visible={isEdited}
          />
        }
        title={t(pageId ? 'pages:editTitle' : 'pages:new')}
      />
      {isMissing && !hasChanges ? (
        <DeletedNote />
      ) : values && accessNote ? (
        accessNote
      ) : values ? (
        <ZorviScrollView keyboardOffset={100} keyboardShouldPersistTaps="handled">
          <ZorviContainer maxWidth={StyleConstants.COLUMN} style={styles.form}>
            <EditableImage
              aspectRatio={1}
              callToAction={t('pages:addPhoto')}
              callToActionVisible
              cropShape="square"
              imageUri={values.heroImageUrl}
              onRemove={values.heroImageUrl ? () => setValue('heroImageUrl', '') : undefined}
              onUploadComplete={(_, result) => {
                if (result.success) setValue('heroImageUrl', result.downloadUrl)
                latestEndUpload.current(result.success)
              }}
              onUploadStart={() => setIsUploading(true)}
              recordId={pageId}
              storagePath="pages"
            />
            <AudienceMenu
              networkId={values.networkId}
              networks={networks}
              onChange={networkId => setValue('networkId', networkId)}
            />
            <NewZorviTextInput
              LeftIcon={FileText}
              error={isTitleMissing && !values.title.trim() && t('pages:titleRequired')}
              label={t('pages:title')}
              maxLength={maxTitleLength}
              onBlur={() => {
                setIsTitleMissing(true)
                // Skipped if there is nothing to trim: iOS may just have corrected the last word, and `values`
                // doesn't contain the correction yet.
                const title = values.title.trim()
                if (title !== values.title) setValue('title', title)
              }}
              onChangeText={title => setValue('title', title)}
              value={values.title}
            />
            <NewZorviTextInput
              LeftIcon={Link}
              autoCapitalize="none"
              error={!isLinkValid && t('shared:invalidURL')}
              inputMode="url"
              label={t('shared:link')}
              maxLength={maxLinkLength}
              onBlur={() => setValue('link', addScheme(values.link))}
              onChangeText={link => setValue('link', link)}
              value={values.link}
            />
            <NewZorviTextInput
              label={t('pages:content')}
              maxTextLength={100_000}
              maxHeight={400}
              multiline
              numberOfLines={8}
              onChangeText={body => setValue('body', body)}
              placeholder={t('pages:contentPlaceholder')}
              value={values.body}
            />
          </ZorviContainer>
        </ZorviScrollView>
      ) : (
        <LoadingScreen />
      )}
      <ZorviAlert onDismiss={() => setAlert(null)} text={alert} />
    </View>
  )
}

const styles = StyleSheet.create({
  form: {gap: 24, padding: StyleConstants.SPACING, paddingBottom: 200},
})
