import {type ComponentType, useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {NewZorviButton} from '../buttons/NewZorviButton'
import {NewPalette} from '../look/palette'
import {StyleConstants} from '../look/styleConstants'
import {ZorviTypography} from '../text/ZorviTypography'
import {ButtonExamples} from './ButtonExamples'
import {CardExamples} from './CardExamples'
import {EmojiExamples} from './EmojiExamples'
import {FlowExamples} from './FlowExamples'
import {InputExamples} from './InputExamples'
import {LayoutExamples} from './LayoutExamples'
import {ListItemExamples} from './ListItemExamples'
import {LocationExamples} from './LocationExamples'
import {MenuExamples} from './MenuExamples'
import {OverlayExamples} from './OverlayExamples'
import {PeopleExamples} from './PeopleExamples'
import {ReorderExamples} from './ReorderExamples'
import {SelectionExamples} from './SelectionExamples'
import {SpeedExamples} from './SpeedExamples'
import {TipExamples} from './TipExamples'

const groups: Record<string, ComponentType> = {
  buttons: ButtonExamples,
  cards: CardExamples,
  emoji: EmojiExamples,
  flow: FlowExamples,
  inputs: InputExamples,
  layout: LayoutExamples,
  listItems: ListItemExamples,
  location: LocationExamples,
  menu: MenuExamples,
  overlays: OverlayExamples,
  people: PeopleExamples,
  reorder: ReorderExamples,
  selection: SelectionExamples,
  speed: SpeedExamples,
  tips: TipExamples,
}

/** Every control in its states, for those who draw screens; developer builds only. */
export function ControlsPage({group: firstGroup = 'buttons'}: {group?: string}) {
  const [group, setGroup] = useState(firstGroup)
  const Examples = groups[group] ?? ButtonExamples
  return (
    <ScrollView contentContainerStyle={styles.page} style={styles.screen}>
      <ZorviTypography variant="title1-bold">{group}</ZorviTypography>
      <Examples />
      <View style={styles.groups}>
        {Object.keys(groups).map(name => (
          <NewZorviButton
            key={name}
            label={name}
            mode={name === group ? 'contained' : 'outlined'}
            onPress={() => setGroup(name)}
            size="minuscule"
          />
        ))}
      </View>
    </ScrollView>
  )
}

const styles = StyleSheet.create({
  groups: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: StyleConstants.SPACING / 4,
    marginTop: StyleConstants.SPACING * 2,
  },
  page: {padding: StyleConstants.SPACING},
  screen: {backgroundColor: NewPalette.bg, flex: 1},
})
