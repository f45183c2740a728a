import {type ReactNode, use} from 'react'
import {ContentDimensionsContext} from '../layout/ContentDimensions'
import {ZorviCard} from './ZorviCard'

/** Where there is room beside it, a section stands on a card. */
export function MaybeAddCard({children}: {children: ReactNode}) {
  const {matchXs} = use(ContentDimensionsContext)
  return matchXs ? children : <ZorviCard>{children}</ZorviCard>
}
