import {useState} from 'react'
import {NativeModal} from '@/ui/overlays/NativeModal'
import type {ManageMemberModalProps} from '../memberModals'
import {ManageMember} from './ManageMember'
import type {RoleTicks} from './roleTicks'

/** Implementation of `ManageMemberModal`, loaded when it first opens. */
export function ManageMemberModalImpl({memberId, onDismiss, visible}: ManageMemberModalProps) {
  // Unsaved role changes survive closing and reopening the modal.
  const [ticks, setTicks] = useState<RoleTicks>({})
  return (
    <NativeModal onDismiss={onDismiss} visible={visible}>
      {visible && (
        <ManageMember
          memberId={memberId}
          onDismiss={onDismiss}
          onTicksChange={setTicks}
          ticks={ticks}
        />
      )}
    </NativeModal>
  )
}
