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
  /** Disables the confirm button briefly, so that a double tap doesn't delete something. */
  isIrreversible?: boolean
  /** The alert stays open until this resolves, and shows an error if it rejects. */
  onConfirm: () => Promise<void>
  onDismiss: () => void
  testID: string
  title: string
  visible: boolean
}

/** Asks for confirmation. */
export function QuestionAlert(props: QuestionAlertProps) {
  const {
    body,
    confirmLabel,
    isIrreversible = false,
    onConfirm,
    onDismiss,
    testID,
    title,
    visible,
  } = props
  const {t} = useTranslation()
  const [isBusy, setIsBusy] = useState(false)
  const isConfirmDisabled = useConfirmDelay(visible && isIrreversible)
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
        disabled={isConfirmDisabled}
        label={confirmLabel}
        onPress={() => void confirm()}
        size="medium"
        testID={testID}
      />
    </NewZorviDialog>
  )
}
