import {StyleSheet} from 'react-native'
import {findTimestampChanges, shortenedHumanReadableTimestamp} from '@/model/chat/chatTimes'
import {useClock} from '@/model/events/useClock'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

export function ThreadTimestamp({timestamp}: {timestamp: number}) {
  const now = useClock(findTimestampChanges(timestamp))
  return (
    <ZorviTypography
      align="center"
      color={NewPalette.grey[500]}
      style={styles.time}
      variant="caption-regular"
    >
      {shortenedHumanReadableTimestamp(timestamp, now)}
    </ZorviTypography>
  )
}

const styles = StyleSheet.create({time: {paddingVertical: StyleConstants.SPACING / 2}})
