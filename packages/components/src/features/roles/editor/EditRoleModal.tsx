import {NativeModal} from '../../../ui/overlays/NativeModal'
import {useTranslation} from '../../../ui/translations/useTranslation'

type EditRoleModalProps = {
  onDismiss: () => void
  /** Without one, a new role is made. */
  roleId?: string
  visible: boolean
}

export function EditRoleModal({onDismiss, roleId = '', visible}: EditRoleModalProps) {
  const {t} = useTranslation()
  return (
    <NativeModal
      closeButton
      onDismiss={onDismiss}
      title={t(roleId ? 'roles:editRole' : 'roles:createRole')}
      visible={visible}
    />
  )
}
