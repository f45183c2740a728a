import {useContext} from 'react'
import {useTranslation} from '@/translations/useTranslation'
import {NativeModal} from '@/ui/overlays/NativeModal'
import {MemberAndRolePicker} from './MemberAndRolePicker'
import {
  chooseUsers,
  MemberAndRolePickerContext,
  type PickerEntityType,
} from './MemberAndRolePickerContext'
import {pickerTexts} from './pickerTexts'

type MemberPickerModalProps = {
  entityType: PickerEntityType
  onDismiss: () => void
  visible: boolean
}

const noMembers: ReadonlySet<string> = new Set()

export function MemberPickerModal({entityType, onDismiss, visible}: MemberPickerModalProps) {
  const {t} = useTranslation()
  const [{userIds}, setPickerState] = useContext(MemberAndRolePickerContext)
  const existingMembers = userIds[entityType] ?? noMembers
  const save = (addedIds: string[]) => {
    setPickerState(chooseUsers(entityType, [...existingMembers, ...addedIds]))
    onDismiss()
  }
  return (
    <NativeModal
      closeButton
      onDismiss={onDismiss}
      title={t(pickerTexts[entityType].add)}
      visible={visible}
    >
      {visible && (
        <MemberAndRolePicker
          description={t('roles:useRolesToOffer')}
          entityType={entityType}
          existingMembers={existingMembers}
          onSave={save}
        />
      )}
    </NativeModal>
  )
}
