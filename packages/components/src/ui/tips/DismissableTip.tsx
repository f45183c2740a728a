import {useState} from 'react'
import {PureDismissableTip, type PureDismissableTipProps} from './PureDismissableTip'

/** A coloured tip that the user can close. It reappears only as often as its limits allow. */
export function DismissableTip(props: Omit<PureDismissableTipProps, 'closed' | 'setClosed'>) {
  const [isClosed, setIsClosed] = useState(false)
  return <PureDismissableTip {...props} closed={isClosed} setClosed={setIsClosed} />
}
