import {useContext} from 'react'
import {FlowNavRow, type FlowNavRowProps} from './FlowNavRow'
import {GandroContext} from './GandroContext'

type GandroTopNavProps = FlowNavRowProps & {onDismiss?: (completed: boolean) => void}

/** The top bar of a step; its back button leads through the flow. */
export function GandroTopNav({onDismiss, ...rowProps}: GandroTopNavProps) {
  const {onBack} = useContext(GandroContext)
  return <FlowNavRow {...rowProps} onBack={onBack} onClose={() => onDismiss?.(false)} />
}
