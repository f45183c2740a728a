import {useState} from 'react'
import {refusalKey} from '@/model/data/calls/refusals'
import type {TextKey} from '@/translations/textKeys'
import {useTranslation} from '@/translations/useTranslation'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {useConfirmDelay} from '@/ui/buttons/useConfirmDelay'
import {ErrorMessage} from '@/ui/inputs/ErrorMessage'
import {Spacer} from '@/ui/layout/Spacer'
import {NewPalette} from '@/ui/look/palette'
import {NewZorviDialog} from '@/ui/overlays/dialogs/NewZorviDialog'
import {MarkSending} from '@/ui/overlays/layers/sendingOverlay'

type QuestionAlertProps = {
  body: string
  confirmLabel: string
  /** Deletes for good. */
  isFinal?: boolean
  /** The alert stays until it is done, and tells when it could not be. */
  onConfirm: () => Promise<void>
  onDismiss: () => void
  testID: string
  title: string
  visible: boolean
}

/** Asks before something that can't be taken back. */
export function QuestionAlert(props: QuestionAlertProps) {
  const {body, confirmLabel, isFinal = false, onConfirm, onDismiss, testID, title, visible} = props
  const {t} = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  const isNew = useConfirmDelay(visible && isFinal)
  const [failureKey, setFailureKey] = useState<TextKey | null>(null)
  const dismiss = () => {
    setFailureKey(null)
    onDismiss()
  }
  const confirm = async () => {
    setFailureKey(null)
    setIsBusy(true)
    try {
      await onConfirm()
      dismiss()
    } catch (error) {
      setFailureKey(refusalKey(error) ?? 'shared:genericError')
    }
    setIsBusy(false)
  }
  return (
    <NewZorviDialog actions={null} body={body} onDismiss={dismiss} title={title} visible={visible}>
      <MarkSending isSending={isBusy} />
      {failureKey && (
        <>
          <Spacer size={8} />
          <ErrorMessage text={t(failureKey)} />
        </>
      )}
      <Spacer />
      <NewZorviButton
        color={NewPalette.fg}
        disabled={isBusy}
        label={t('shared:cancel')}
        mode="outlined"
        onPress={dismiss}
        size="medium"
      />
      <Spacer size={8} />
      <NewZorviButton
        busy={isBusy}
        color={NewPalette.error.base}
        disabled={isNew}
        label={confirmLabel}
        onPress={() => void confirm()}
        size="medium"
        testID={testID}
      />
    </NewZorviDialog>
  )
}
