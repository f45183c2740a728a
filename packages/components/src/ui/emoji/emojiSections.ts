import Bus from 'lucide-react-native/icons/bus'
import Clock from 'lucide-react-native/icons/clock'
import Flag from 'lucide-react-native/icons/flag'
import Hash from 'lucide-react-native/icons/hash'
import Lightbulb from 'lucide-react-native/icons/lightbulb'
import PawPrint from 'lucide-react-native/icons/paw-print'
import Pizza from 'lucide-react-native/icons/pizza'
import Smile from 'lucide-react-native/icons/smile'
import Trophy from 'lucide-react-native/icons/trophy'
import User from 'lucide-react-native/icons/user'
import {
  applySymbolSkinTone,
  type ReactionTone,
  resolveTonelessSymbol,
} from '@/model/chat/reactions/skinTones'
import type {TextKey} from '@/translations/textKeys'
import type {ButtonIcon} from '@/ui/buttons/NewZorviButton'
import type {KeyboardEmoji} from './emojiAtoms'
import type {NamedEmoji} from './emojiTable'

/** Search results have no title. */
export type EmojiSection = {Icon?: ButtonIcon; emoji: readonly NamedEmoji[]; title?: TextKey}

const groups = [
  {Icon: Smile, group: 0, title: 'emoji:smileys'},
  {Icon: User, group: 1, title: 'emoji:people'},
  {Icon: PawPrint, group: 3, title: 'emoji:nature'},
  {Icon: Pizza, group: 4, title: 'emoji:food'},
  {Icon: Bus, group: 5, title: 'emoji:travel'},
  {Icon: Trophy, group: 6, title: 'emoji:activities'},
  {Icon: Lightbulb, group: 7, title: 'emoji:objects'},
  {Icon: Hash, group: 8, title: 'emoji:symbols'},
  {Icon: Flag, group: 9, title: 'emoji:flags'},
] as const

export const withSkinTone = (table: readonly NamedEmoji[], tone: ReactionTone): NamedEmoji[] =>
  table.map(item => ({...item, emoji: applySymbolSkinTone({symbol: item.emoji, tone})}))

/**
 * Content of the keyboard without a search: recently used emoji first, in the skin tones they were chosen in.
 */
export const emojiSections = (
  table: readonly NamedEmoji[],
  recent: readonly KeyboardEmoji[],
): EmojiSection[] => {
  const recentEmoji = recent.flatMap(({emoji}) => {
    const symbol = resolveTonelessSymbol(emoji)
    const item = table.find(candidate => resolveTonelessSymbol(candidate.emoji) === symbol)
    return item ? [{...item, emoji}] : []
  })
  return [
    {Icon: Clock, emoji: recentEmoji, title: 'emoji:recent' as const},
    ...groups.map(({group, ...section}) => ({
      ...section,
      emoji: table.filter(item => item.group === group),
    })),
  ].filter(({emoji}) => emoji.length > 0)
}
