/*
 * Renders the time since `timestamp` as abbreviated text recomputed from the clock's current time,
 * and renders nothing when that text is empty.
 */
import {getAbbreviatedLastActivityString} from '@/model/chat/chatTimes'
import {useClock} from '@/model/time/useClock'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type LastActiveBubbleProps = {color?: string; timestamp: number}

/** A short relative time, such as "5m". */
export function LastActiveBubble({color = NewPalette.grey[500], timestamp}: LastActiveBubbleProps) {
  // The clamp keeps the elapsed time from going negative: with a timestamp of 1000 and a clock at
  // 990, both arguments are 1000.
  const text = useClock(now =>
    getAbbreviatedLastActivityString(Math.max(now, timestamp), timestamp),
  )
  return text ? (
    <ZorviTypography align="right" allowFontScaling={false} color={color} variant="caption-regular">
      {text}
    </ZorviTypography>
  ) : null
}
