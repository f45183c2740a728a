import {useNavigation} from '@react-navigation/native'
import {useState} from 'react'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {FirebaseFunctionsCallable} from '@/model/data/calls/FirebaseFunctionsCallable'
import {refusalKey} from '@/model/data/calls/refusals'
import type {EventRecord} from '@/model/events/eventRecords'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {DeleteDialog} from '@/ui/overlays/dialogs/DeleteDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {TestId} from '@/ui/testIds/TestId'

type DeleteDraftProps = {
  event: EventRecord
  /** Called before navigating away from the editor. */
  onDeleted: () => void
}

export function DeleteDraft({event, onDeleted}: DeleteDraftProps) {
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const screen = useNavigation()
  const showSnackbar = useShowSnackbar()
  const {t} = useTranslation()
  const [isDialogOpen, openDialog, closeDialog] = useZorviDialogState()
  const [isBusy, setIsBusy] = useState(false)
  const {communityId = '', eventId = ''} = event

  const deleteDraft = async () => {
    setIsBusy(true)
    try {
      const payload = {communityId, eventId}
      await FirebaseFunctionsCallable({
        logger,
        name: 'events-deleteDraftEvent',
        payload,
      })
      closeDialog()
      onDeleted()
      // Waits until the unsaved-changes guard is off. Not an effect: the editor may unmount with its draft.
      setTimeout(() => {
        // The user may have left the screen while the request was running.
        if (!screen.isFocused()) return
        if (communityId) navigation.goToGroup_Events(communityId)
        else navigation.goToMyEventsScreen()
      }, 0)
    } catch (error) {
      logger.logError(error, 'error deleting draft event', {eventId})
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
    setIsBusy(false)
  }
  return (
    <>
      <NewZorviButton
        color={NewPalette.error.base}
        label={t('events:deleteDraft')}
        mode="text"
        onPress={openDialog}
        size="small"
        testID={TestId.EditEvent_DeleteDraft}
      />
      <DeleteDialog
        body={event.name ?? ''}
        isBusy={isBusy}
        label={t('shared:delete')}
        onConfirm={() => void deleteDraft()}
        onDismiss={closeDialog}
        testID={TestId.EditEvent_DeleteDraft_Confirm}
        title={t('events:deleteOrNot')}
        visible={isDialogOpen}
      />
    </>
  )
}
