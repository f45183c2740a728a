import {useNavigation} from '@react-navigation/native'
import {useLoggingService} from '@/model/analytics/LoggingContext'
import {ACTION_REMOVE_THREAD} from '@/model/chat/threadsActions'
import {refusalKey} from '@/model/data/calls/refusals'
import {useZorviNavigation} from '@/model/navigation/useZorviNavigation'
import {useAppDispatch} from '@/model/store/useAppDispatch'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {NewPalette} from '@/ui/look/palette'
import {DeleteDialog} from '@/ui/overlays/dialogs/DeleteDialog'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {useShowSnackbar} from '@/ui/overlays/snackbar/useShowSnackbar'
import {useDeleteBenefitMutation} from './benefitMutations'

type DeleteBenefitProps = {
  benefitId: string
  communityId: string
  isBusy: boolean
  /** Called after deletion, to discard unsaved changes. */
  onDeleted: () => void
}

/** Button that deletes the benefit after confirmation. */
export function DeleteBenefit(props: DeleteBenefitProps) {
  const {benefitId, communityId, isBusy, onDeleted} = props
  const dispatch = useAppDispatch()
  const logger = useLoggingService()
  const navigation = useZorviNavigation()
  const screen = useNavigation()
  const showSnackbar = useShowSnackbar()
  const {isPending, mutateAsync} = useDeleteBenefitMutation(communityId)
  const {t} = useTranslation()
  const [isAsking, ask, close] = useZorviDialogState()

  const deleteBenefit = async () => {
    try {
      await mutateAsync({benefitId, type: 'benefit'})
      close()
      dispatch(ACTION_REMOVE_THREAD({threadId: benefitId}))
      onDeleted()
      // Waits until `onDeleted` has discarded the changes, so that the user isn't asked about them.
      setTimeout(() => {
        if (screen.isFocused()) navigation.goToGroup_GroupSettings(communityId)
      }, 0)
    } catch (error) {
      logger.logError(error, 'error deleting benefit', {benefitId, communityId})
      showSnackbar({text: t(refusalKey(error) ?? 'shared:genericError'), variant: 'danger'})
    }
  }
  return (
    <>
      <NewZorviButton
        color={NewPalette.error.base}
        disabled={isBusy}
        label={t('benefits:deleteBenefit')}
        mode="outlined"
        onPress={ask}
        size="large"
      />
      <DeleteDialog
        body={t('benefits:deleteBenefitHelperText')}
        isBusy={isPending}
        label={t('benefits:deleteBenefit')}
        onConfirm={() => void deleteBenefit()}
        onDismiss={close}
        title={t('benefits:deleteBenefit')}
        visible={isAsking}
      />
    </>
  )
}
