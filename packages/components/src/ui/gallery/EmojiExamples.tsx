import {useState} from 'react'
import {NewZorviButton} from '@/ui/buttons/NewZorviButton'
import {EmojiPicker, type EmojiSelection} from '@/ui/emoji/EmojiPicker'
import {useDefaultEmoji} from '@/ui/emoji/useDefaultEmoji'
import {useRecentlyUsedEmoji} from '@/ui/emoji/useRecentlyUsedEmoji'
import {ZorviTypography} from '@/ui/text/ZorviTypography'
import {Example} from './Example'

export function EmojiExamples() {
  const [isOpen, setIsOpen] = useState(false)
  const [picked, setPicked] = useState<EmojiSelection>()
  const [quickReactions] = useDefaultEmoji({defaultSkinTone: 'brown'})
  const recent = useRecentlyUsedEmoji()
  return (
    <>
      <Example title="quick reactions in a skin tone">
        <ZorviTypography>{quickReactions.join(' ')}</ZorviTypography>
      </Example>
      <Example title="recently used">
        <ZorviTypography>{recent.join(' ')}</ZorviTypography>
      </Example>
      <Example title={picked ? `picked ${picked.symbol} in ${picked.tone}` : 'emoji picker'}>
        <NewZorviButton label="Pick an emoji" onPress={() => setIsOpen(true)} />
        <EmojiPicker
          defaultTone="brown"
          onDismiss={() => setIsOpen(false)}
          onSelect={setPicked}
          visible={isOpen}
        />
      </Example>
    </>
  )
}
