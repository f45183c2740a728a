import type {ReactNode} from 'react'
import {StyleSheet} from 'react-native'
import {InertView} from '@/ui/focus/InertView'
import {useSteadyRows} from './useDelayedRemoval'

type SteadyRowsProps<Row> = {
  children: (row: Row, index: number) => ReactNode
  keyOf: (row: Row) => string
  rows: readonly Row[]
}

/** A list whose rows can be removed by a press: a removed row fades, and disappears a moment later. */
export const AnimatedRows = <Row,>({children, keyOf, rows}: SteadyRowsProps<Row>) =>
  useSteadyRows(rows, keyOf).map(({isGone, row}, index) => (
    <InertView isInert={isGone} key={keyOf(row)} style={[styles.row, isGone && styles.gone]}>
      {children(row, index)}
    </InertView>
  ))

const styles = StyleSheet.create({
  gone: {opacity: 0.3, pointerEvents: 'none'},
  row: {maxWidth: '100%'},
})
