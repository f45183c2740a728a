import {useEffect, useState} from 'react'
import {getAbbreviatedLastActivityString} from '@/model/chat/chatTimes'
import {MINUTE} from '@/model/time/durations'
import {NewPalette} from '@/ui/look/palette'
import {ZorviTypography} from '@/ui/text/ZorviTypography'

type LastActiveBubbleProps = {color?: string; timestamp: number}

/** How long ago something happened, which stays true while it is looked at. */
export function LastActiveBubble({color = NewPalette.grey[500], timestamp}: LastActiveBubbleProps) {
  const [now, setNow] = useState(() => Date.now())
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), MINUTE)
    return () => clearInterval(timer)
  }, [])
  const text = getAbbreviatedLastActivityString(Math.max(now, timestamp), timestamp)
  return text ? (
    <ZorviTypography align="right" allowFontScaling={false} color={color} variant="caption-regular">
      {text}
    </ZorviTypography>
  ) : null
}
