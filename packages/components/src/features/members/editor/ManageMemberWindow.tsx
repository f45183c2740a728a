import {useState} from 'react'
import {NativeModal} from '@/ui/overlays/NativeModal'
import type {ManageMemberModalProps} from '../memberWindows'
import {ManageMember} from './ManageMember'
import type {RoleTicks} from './roleTicks'

/** What `ManageMemberModal` opens. */
export function ManageMemberWindow({memberId, onDismiss, visible}: ManageMemberModalProps) {
  // Outlives a closed window: whoever looks something up goes on with the same ticks.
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
