import {useEffect, useState} from 'react'
import {useTranslation} from '@/translations/useTranslation'
import {NewPalette} from '@/ui/look/palette'
import {ZorviDialog} from '@/ui/overlays/dialogs/ZorviDialog'

/** Milliseconds that somebody who wants to leave waits for an answer before they may go without it. */
const patience = 3000

type SlowSaveQuestionProps = {
  onLeave: () => void
  /** Another one each time that the person tries to leave. */
  way: object
}

/** For whoever wants to leave a form that is being saved. Stands there only while they wait. */
export function SlowSaveQuestion({onLeave, way}: SlowSaveQuestionProps) {
  const {t} = useTranslation()
  const [isAsking, setIsAsking] = useState(false)
  useEffect(() => {
    const timer = setTimeout(() => setIsAsking(true), patience)
    return () => clearTimeout(timer)
  }, [way])
  return (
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
  )
}
