import {StyleSheet} from 'react-native'
import {NewPalette} from '../../../ui/look/palette'
import {StyleConstants} from '../../../ui/look/styleConstants'
import {ZorviTypography} from '../../../ui/text/ZorviTypography'
import {shortenedHumanReadableTimestamp} from '../../../model/chat/chatTimes'

export function ThreadTimestamp({timestamp}: {timestamp: number}) {
  return (
    <ZorviTypography
      align="center"
      color={NewPalette.grey[500]}
      style={styles.time}
      variant="caption-regular"
    >
      {shortenedHumanReadableTimestamp(timestamp)}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({time: {paddingVertical: StyleConstants.SPACING / 2}})
