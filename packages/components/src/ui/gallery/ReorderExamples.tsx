import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {ZorviCard} from '@/ui/cards/ZorviCard'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ReorderContextProvider} from '@/ui/reorder/ReorderContext'
import {ReorderDismissable} from '@/ui/reorder/ReorderDismissable'
import {ReorderHelper} from '@/ui/reorder/ReorderHelper'
import {ReorderItem} from '@/ui/reorder/ReorderItem'
import {ReorderPrompt} from '@/ui/reorder/ReorderPrompt'
import type {ItemSwap} from '@/ui/reorder/useSwapItemsMutation'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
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
