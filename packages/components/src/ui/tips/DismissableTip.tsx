import {useState} from 'react'
import {PureDismissableTip, type PureDismissableTipProps} from './PureDismissableTip'

/** A coloured card that teaches one thing and comes back only as often as its limits allow. */
export function DismissableTip(props: Omit<PureDismissableTipProps, 'closed' | 'setClosed'>) {
  const [isClosed, setIsClosed] = useState(false)
  return <PureDismissableTip {...props} closed={isClosed} setClosed={setIsClosed} />
}
