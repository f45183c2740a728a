import {StyleSheet, View} from 'react-native'
import {ConfirmButton} from '@/ui/buttons/ConfirmButton'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {Spinner} from '@/ui/buttons/Spinner'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ViewStyles} from '@/ui/look/viewStyles'
import {Example} from './Example'

const modes = ['contained', 'outlined', 'text'] as const
const sizes = ['minuscule', 'tiny', 'small', 'medium', 'large'] as const

export function ButtonExamples() {
  return (
    <>
      {modes.map(mode => (
        <Example key={mode} title={mode}>
          <View style={styles.row}>
            <NewZorviButton label="Join" mode={mode} />
            <NewZorviButton disabled label="Disabled" mode={mode} />
            <NewZorviButton busy label="Busy" mode={mode} />
            <NewZorviButton color={NewPalette.error.base} label="Leave" mode={mode} />
            <NewZorviButton color={NewPalette.fg} label="Not now" mode={mode} />
          </View>
        </Example>
      ))}
      <Example title="sizes">
        <View style={styles.row}>
          {sizes.map(size => (
            <NewZorviButton key={size} label={size} size={size} />
          ))}
        </View>
      </Example>
      <Example title="a long label">
        <NewZorviButton label="Remember this choice for every event of this group" />
      </Example>
      <Example title="finishes an edit, in a header">
        <View style={styles.row}>
          <ConfirmButton />
          <ConfirmButton disabled />
          <ConfirmButton showActivityIndicator />
        </View>
      </Example>
      <Example title="spinner">
        <Spinner />
      </Example>
    </>
  )
}

const styles = StyleSheet.create({
  row: {...ViewStyles.Row, flexWrap: 'wrap', gap: StyleConstants.SPACING / 2},
})
