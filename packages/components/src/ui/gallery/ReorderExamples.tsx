import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {ZorviCard} from '../cards/ZorviCard'
import {NewPalette} from '../look/palette'
import {StyleConstants} from '../look/styleConstants'
import {ReorderContextProvider} from '../reorder/ReorderContext'
import {ReorderDismissable} from '../reorder/ReorderDismissable'
import {ReorderHelper} from '../reorder/ReorderHelper'
import {ReorderItem} from '../reorder/ReorderItem'
import {ReorderPrompt} from '../reorder/ReorderPrompt'
import type {ItemSwap} from '../reorder/useSwapItemsMutation'
import {ZorviTypography} from '../text/ZorviTypography'
import {Example} from './Example'

export function ReorderExamples() {
  const [roles, setRoles] = useState(['Organizer', 'Trail guide', 'Photographer'])
  const swap = ({itemId, otherItemId}: ItemSwap) =>
    setRoles(current =>
      current.map(role => (role === itemId ? otherItemId : role === otherItemId ? itemId : role)),
    )
  return (
    <Example title="hold one, then press another">
      <ReorderContextProvider contentType="roles" enabled onMutate={swap}>
        <View style={styles.area}>
          <ReorderDismissable>
            <ReorderPrompt />
            {roles.map(role => (
              <ReorderItem id={role} key={role}>
                {({isSelected, ...presses}) => (
                  <ZorviCard {...presses} style={[styles.role, isSelected && styles.picked]}>
                    <ZorviTypography>{role}</ZorviTypography>
                  </ZorviCard>
                )}
              </ReorderItem>
            ))}
          </ReorderDismissable>
          <ReorderHelper />
        </View>
      </ReorderContextProvider>
    </Example>
  )
}

const styles = StyleSheet.create({
  area: {height: 360, overflow: 'hidden'},
  picked: {borderColor: NewPalette.secondary.base},
  role: {marginTop: StyleConstants.SPACING, padding: StyleConstants.SPACING},
})
