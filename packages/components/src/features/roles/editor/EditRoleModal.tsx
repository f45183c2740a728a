import {MemberAndRolePickerContextProvider} from '@/features/members/picker/MemberAndRolePickerContext'
import {useTranslation} from '@/translations/useTranslation'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {EditRoleInternal} from './EditRoleInternal'

type EditRoleModalProps = {
  onDismiss: () => void
  /** Without one, a new role is made. */
  roleId?: string
  visible: boolean
}

/** Each opening starts from the role as it is: what was typed before is gone. */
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
