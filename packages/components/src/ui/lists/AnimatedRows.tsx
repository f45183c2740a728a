import type {ReactNode} from 'react'
import {StyleSheet} from 'react-native'
import {InertView} from '@/ui/focus/InertView'
import {useDelayedRemoval} from './useDelayedRemoval'

type AnimatedRowsProps<Row> = {
  children: (row: Row, index: number) => ReactNode
  keyOf: (row: Row) => string
  rows: readonly Row[]
}

/** A list whose rows can be removed by a press: a removed row fades, and disappears a moment later. */
export const AnimatedRows = <Row,>({children, keyOf, rows}: AnimatedRowsProps<Row>) =>
  useDelayedRemoval(rows, keyOf).map(({isRemoved, row}, index) => (
    <InertView isInert={isRemoved} key={keyOf(row)} style={[styles.row, isRemoved && styles.gone]}>
      {children(row, index)}
    </InertView>
  ))

const styles = StyleSheet.create({
  gone: {opacity: 0.3, pointerEvents: 'none'},
  row: {maxWidth: '100%'},
})
