import {useEffect, useState} from 'react'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'
import {AboveScreens} from '@/ui/overlays/layers/AboveScreens'

/** After this many ms, the user may leave without waiting for the save. */
const leaveDelay = 3000

type SlowSaveDialogProps = {
  onLeave: () => void
  /** A new object for each attempt to leave. */
  attempt: object
}

/**
 * Asks whether to leave a form while it is still saving. Render it only after the user has tried to leave.
 */
export function SlowSaveDialog({onLeave, attempt}: SlowSaveDialogProps) {
  const {t} = useTranslation()
  const [isAsking, setIsAsking] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsAsking(true), leaveDelay)
    return () => clearTimeout(timer)
  }, [attempt])
  return (
    <AboveScreens>
      <ZorviDialog
        actions={[
          {label: t('shared:keepWaiting')},
          {color: NewPalette.error.base, label: t('shared:leave'), onPress: onLeave},
        ]}
        body={t('shared:stillWorkingBody')}
        onDismiss={() => setIsAsking(false)}
        title={t('shared:stillWorking')}
        visible={isAsking}
      />
    </AboveScreens>
  )
}
