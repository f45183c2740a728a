import {discardTexts} from '../../../ui/forms/LeaveGuard'
import {useHasUnsavedForm} from '../../../ui/forms/unsavedForms'
import {ZorviScrollView} from '../../../ui/layout/ZorviScrollView'
import {NewPalette} from '../../../ui/look/palette'
import {NativeModal} from '../../../ui/overlays/NativeModal'
import {useZorviDialogState} from '../../../ui/overlays/useZorviDialogState'
import {ZorviDialog} from '../../../ui/overlays/ZorviDialog'
import {WaiverAdmin} from '../../content/waivers/WaiverAdmin'
import {englishTexts} from '../../../model/members/englishTexts'

type EditWaiverModalProps = {communityId: string; onDismiss: () => void; visible: boolean}

/** Where an admin sets up what members sign. */
export function EditWaiverModal({communityId, onDismiss, visible}: EditWaiverModalProps) {
  const hasUnsavedText = useHasUnsavedForm()
  const [isAsking, ask, stopAsking] = useZorviDialogState()
  return (
    <NativeModal
      closeButton
      onDismiss={visible && hasUnsavedText ? ask : onDismiss}
      title={englishTexts.insights.waiverCollection}
      visible={visible}
    >
      <ZorviScrollView keyboardShouldPersistTaps="handled">
        <WaiverAdmin communityId={communityId} onSaved={onDismiss} />
      </ZorviScrollView>
      <ZorviDialog
        actions={[
          {label: discardTexts.stay},
          {color: NewPalette.error.base, label: discardTexts.leave, onPress: onDismiss},
        ]}
        body={discardTexts.body}
        onDismiss={stopAsking}
        title={discardTexts.title}
        visible={isAsking}
      />
    </NativeModal>
  )
}
