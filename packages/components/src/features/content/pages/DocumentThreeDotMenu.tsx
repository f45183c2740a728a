import {useNavigation} from '@react-navigation/native'
import Pencil from 'lucide-react-native/icons/pencil'
import {useState} from 'react'
import {useSelector} from 'react-redux'
import {AnalyticsEvent} from '@/model/analytics/AnalyticsEvent'
import {IncrementUserInteraction} from '@/model/analytics/counters'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {useNetworks} from '@/model/auth/settings/useNetworks'
import type {PageRecord} from '@/model/content/pages/pageRecord'
import {refusalKey} from '@/model/data/calls/refusals'
import {selectActiveCommunityId} from '@/model/groups/communitiesSelectors'
import {ZorviLinks} from '@/model/navigation/links/ZorviLinks'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useHasRolePermission} from '@/model/roles/useHasRolePermission'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {DeleteDialog} from '@/ui/overlays/dialogs/DeleteDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ThreeDotMenu} from '@/ui/overlays/menus/ThreeDotMenu'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {DocumentsFirebase} from './DocumentsFirebase'

type DocumentThreeDotMenuProps = {
  backgroundColor?: string
  color?: string
  /** Called with the page before it is deleted, and with null if its screen stays open. */
  onDelete: (page: PageRecord | null) => void
  page: PageRecord
}

/** Menu to edit or delete a page, for users who may edit the group's pages or are in the page's network. */
export function DocumentThreeDotMenu(props: DocumentThreeDotMenuProps) {
  const {backgroundColor, color, onDelete, page} = props
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const screen = useNavigation()
  const communityId = useSelector(selectActiveCommunityId)
  const mayWrite = useHasRolePermission({communityId, permission: 'pagesWrite'})
  const networks = useNetworks()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const [isAsking, ask, close] = useZorviDialogState()
  const [isDeleting, setIsDeleting] = useState(false)
  const pageId = page.id ?? ''
  if (!pageId || (!mayWrite && !networks[page.networkId ?? ''])) return null

  const deletePage = async () => {
    setIsDeleting(true)
    onDelete(page)
    logger.logEvent(AnalyticsEvent.DOCUMENT_DELETE)
    try {
      await dispatch(DocumentsFirebase.Delete(pageId))
      void dispatch(IncrementUserInteraction('Document_Delete'))
      close()
      // Doesn't navigate if the user has opened another screen meanwhile.
      if (screen.isFocused()) {
        navigation.goBack()
        return
      }
    } catch (error) {
      logger.logError(error, 'failed to delete page', {pageId})
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
    onDelete(null)
    setIsDeleting(false)
  }

  return (
    <>
      <ThreeDotMenu
        Icon={Pencil}
        backgroundColor={backgroundColor}
        color={color ?? NewPalette.fg}
        items={[
          {
            icon: 'pencil',
            key: 'edit',
            label: t('pages:edit'),
            onPress: () => {
              logger.logEvent(AnalyticsEvent.DOCUMENT_UPDATE_START)
              navigation.goToDeepLink(ZorviLinks.GroupSettings_Page_Edit(communityId, pageId))
            },
          },
          {icon: 'delete', key: 'delete', label: t('pages:delete'), onPress: ask},
        ]}
        testID="edit-document-button"
        title={t('pages:options')}
      />
      <DeleteDialog
        body={t('pages:deleteBody')}
        dismissLabel={t('shared:cancel')}
        isBusy={isDeleting}
        label={t('shared:delete')}
        onConfirm={() => void deletePage()}
        onDismiss={close}
        title={t('pages:deleteTitle')}
        visible={isAsking}
      />
    </>
  )
}
