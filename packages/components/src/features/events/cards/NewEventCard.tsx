import type {ReactNode} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {ViewStyles} from '../../../ui/look/viewStyles'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {useEventQuery} from '../queries/useEventQuery'

/** Where an event stands in time when its card is pressed. */
export type EventPressTiming = 'happeningNow' | 'invalid' | 'past' | 'unknown' | 'upcoming'

export type NewEventCardProps = {
  eventId: string
  /** of the row, and of the square picture in it */
  height?: number
  /** The person has not seen this event yet. */
  isNew?: boolean
  onPress?: (eventId: string, timing: EventPressTiming) => void
  rightElement?: ReactNode
  testID?: string
}

/** An event in one row, for lists. */
export function NewEventCard({eventId, height, onPress, rightElement, testID}: NewEventCardProps) {
  const {data} = useEventQuery(eventId, true, Infinity)
  return (
    <Pressable
      onPress={() => onPress?.(eventId, 'unknown')}
      style={[styles.row, {height}]}
      testID={testID}
    >
      <View style={styles.text}>
        <ZorviTypography variant="title2-semibold">{data?.event?.name}</ZorviTypography>
      </View>
      {rightElement}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  row: {...ViewStyles.Row, paddingHorizontal: StyleConstants.SPACING},
  text: {flex: 1},
})
