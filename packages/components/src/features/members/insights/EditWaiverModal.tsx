import {WaiverAdmin} from '@/features/content/waivers/WaiverAdmin'
import {t} from '@/translations/translate'
import {useHasUnsavedForm} from '@/ui/forms/unsavedForms'
import {ZorviScrollView} from '@/ui/layout/ZorviScrollView'
import {NewPalette} from '@/ui/look/palette'
import {useZorviDialogState} from '@/ui/overlays/dialogs/useZorviDialogState'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {NativeModal} from '@/ui/overlays/NativeModal'

type EditWaiverModalProps = {communityId: string; onDismiss: () => void; visible: boolean}

/** Lets an admin set up the waiver that members sign. */
export function EditWaiverModal({communityId, onDismiss, visible}: EditWaiverModalProps) {
  const hasUnsavedText = useHasUnsavedForm()
  const [isConfirmingDiscard, confirmDiscard, cancelDiscard] = useZorviDialogState()
  return (
    <NativeModal
      confirmsDismissal={hasUnsavedText}
      closeButton
      onDismiss={visible && hasUnsavedText ? confirmDiscard : onDismiss}
      title={t('memberInsights:waiverCollection')}
      visible={visible}
    >
      <ZorviScrollView keyboardShouldPersistTaps="handled">
        <WaiverAdmin communityId={communityId} onSaved={onDismiss} />
      </ZorviScrollView>
      <ZorviDialog
        actions={[
          {label: t('shared:dontLeave')},
          {color: NewPalette.error.base, label: t('shared:discard'), onPress: onDismiss},
        ]}
        body={t('shared:discardChangesBody')}
        onDismiss={cancelDiscard}
        title={t('shared:discardChanges')}
        visible={isConfirmingDiscard}
      />
    </NativeModal>
  )
}
