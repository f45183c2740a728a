import {type ReactNode, use} from 'react'
import {StyleSheet} from 'react-native'
import {ContentDimensionsContext} from '@/ui/layout/ContentDimensions'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviCard} from './ZorviCard'

/** Puts a section on a card, except on narrow screens. */
export function MaybeAddCard({children}: {children: ReactNode}) {
  const {matchXs} = use(ContentDimensionsContext)
  return matchXs ? children : <ZorviCard style={styles.card}>{children}</ZorviCard>
}

const styles = StyleSheet.create({card: {padding: StyleConstants.SPACING}})
