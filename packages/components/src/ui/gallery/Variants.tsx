import type {ReactNode} from 'react'
import {ScrollView, StyleSheet} from 'react-native'
import {StyleConstants} from '@/ui/look/styleConstants'
import {Example} from './Example'

type VariantsProps<Props> = {
  render: (props: Props) => ReactNode
  variants: Readonly<Record<string, Props>>
}

/** Shows a component in several named states, in a scrolling column. */
export function Variants<Props>({render, variants}: VariantsProps<Props>) {
  return (
    <ScrollView contentContainerStyle={styles.column}>
      {Object.entries(variants).map(([name, props]) => (
        <Example key={name} title={name}>
          {render(props)}
        </Example>
      ))}
    </ScrollView>
  )
}

const styles = StyleSheet.create({column: {padding: StyleConstants.SPACING}})
