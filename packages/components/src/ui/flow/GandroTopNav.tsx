import {useContext} from 'react'
import {FlowNavRow, type FlowNavRowProps} from './FlowNavRow'
import {GandroContext} from './GandroContext'

type GandroTopNavProps = FlowNavRowProps & {onDismiss?: (completed: boolean) => void}

/** Top bar of a step; its back button returns to the previous step. */
export function GandroTopNav({onDismiss, ...rowProps}: GandroTopNavProps) {
  const {onBack} = useContext(GandroContext)
  return <FlowNavRow {...rowProps} onBack={onBack} onClose={() => onDismiss?.(false)} />
}
