import {MemberAndRolePickerContextProvider} from '@/features/members/picker/MemberAndRolePickerContext'
import {useTranslation} from '@/translations/useTranslation'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {EditRoleInternal} from './EditRoleInternal'

type EditRoleModalProps = {
  onDismiss: () => void
  /** Without an id, the form creates a role. */
  roleId?: string
  visible: boolean
}

/** Each opening starts from the stored role and discards unsaved changes. */
export function EditRoleModal({onDismiss, roleId = '', visible}: EditRoleModalProps) {
  const {t} = useTranslation()
  return (
    <NativeModal
      closeButton
      onDismiss={onDismiss}
      title={t(roleId ? 'roles:editRole' : 'roles:createRole')}
      visible={visible}
    >
      {visible && (
        <MemberAndRolePickerContextProvider>
          <EditRoleInternal onClose={onDismiss} roleId={roleId} />
        </MemberAndRolePickerContextProvider>
      )}
    </NativeModal>
  )
}
