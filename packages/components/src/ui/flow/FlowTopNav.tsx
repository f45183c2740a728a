import {useTranslation} from '@/translations/useTranslation'
import {FlowNavRow, type FlowNavRowProps} from './FlowNavRow'

type FlowTopNavProps = FlowNavRowProps & {
  onBack?: (screen: string, onDismiss?: () => void) => void
  onDismiss?: () => void
  screen?: string
}

/** Top bar for a flow that doesn't use `GandroContainer`. */
export function FlowTopNav({onBack, onDismiss, screen = '', title, ...rowProps}: FlowTopNavProps) {
  const {t} = useTranslation()
  return (
    <FlowNavRow
      {...rowProps}
      onBack={() => onBack?.(screen, onDismiss)}
      onClose={() => onDismiss?.()}
      title={title ?? t('events:eventRegistration')}
    />
  )
}
