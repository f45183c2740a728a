import {type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState} from 'react'
import {
  Keyboard,
  Platform,
  StyleSheet,
  TextInput,
  type TextInputInstance,
  type TextInputKeyPressEvent,
  View,
} from 'react-native'
import type {MessageMentions} from '@/model/chat/chatRecords'
import {endDoubleTap} from '@/ui/buttons/usePress'
import {growingBrowserInput} from '@/ui/inputs/browserInput'
import {moveCaret} from '@/ui/inputs/moveCaret'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {isDarkPalette, NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {TestId} from '@/ui/testIds/TestId'
import {MentionText} from '../../bubbles/MentionText'
import type {TextPart} from '../../bubbles/splitMentions'
import {MentionPanel} from './MentionPanel'
import {getCurrentTriggerKeyword, TokenizeMentions} from './mentionRules'
import {useMentionSuggestions} from './useMentionSuggestions'

type InputProps = {
  /** Stands on the field, within its frame. */
  attached?: ReactNode
  messageInputApiRef?: Ref<TextInputInstance>
  mentions: MessageMentions
  onChange: (text: string, mentions: MessageMentions) => void
  onFocusChange: (isFocused: boolean) => void
  onSubmit: () => void
  onTouch: () => void
  placeholder: string
  text: string
}

/** More the back end doesn't take. */
const longestMessage = 20_000

type Keys = Record<string, (() => void) | undefined>

/** A browser tells of keys that its user only spells a word with. */
const isComposing = ({nativeEvent}: TextInputKeyPressEvent) => {
  const {isComposing: isSpelling, keyCode} = nativeEvent as Partial<KeyboardEvent>
  return isSpelling || keyCode === 229
}

/** What is being written. An at-sign offers people, whose names are then kept as mentions. */
export function MentionsTextInput({
  attached,
  messageInputApiRef,
  mentions,
  onChange,
  onFocusChange,
  onSubmit,
  onTouch,
  placeholder,
  text,
}: InputProps) {
  const field = useRef<TextInputInstance>(null)
  useImperativeHandle<TextInputInstance | null, TextInputInstance | null>(
    messageInputApiRef,
    () => field.current,
  )
  const {matchXs} = useContentDimensions()
  const [caret, setCaret] = useState(0)
  const [isFocused, setIsFocused] = useState(false)
  const [highlighted, setHighlighted] = useState(0)
  const [closedFor, setClosedFor] = useState('')
  const found = getCurrentTriggerKeyword(text, caret)
  const keyword = isFocused && found !== closedFor ? found : ''
  const {offersAnnouncement, suggestions} = useMentionSuggestions(keyword, mentions)
  useBlurWithKeyboard(field)

  const close = () => {
    setClosedFor(found)
    setHighlighted(0)
  }
  const changeText = (next: string) => {
    const [, goneIds] = TokenizeMentions(next, mentions)
    const kept = Object.entries(mentions).filter(([id]) => !goneIds.includes(id))
    setHighlighted(0)
    onChange(next, goneIds.length > 0 ? Object.fromEntries(kept) : mentions)
  }
  const pick = (userId: string, fullName: string) => {
    const start = caret - found.length
    const name = `@${fullName} `
    onChange(text.slice(0, start) + name + text.slice(caret), {...mentions, [userId]: {fullName}})
    setHighlighted(0)
    // A longer name may begin with this one.
    setClosedFor(name)
    setCaret(start + name.length)
    // The field has the new text once this is drawn.
    setTimeout(() => {
      field.current?.focus()
      moveCaret(field.current, start + name.length)
    })
  }

  const step = (by: number) => () =>
    setHighlighted((highlighted + by + suggestions.length) % suggestions.length)
  const pickHighlighted = () => {
    const person = suggestions[highlighted]
    if (person) pick(person.userId, person.fullName)
  }
  const panelKeys: Keys = {
    ArrowDown: step(1),
    ArrowUp: step(-1),
    Enter: pickHighlighted,
    Escape: close,
    Tab: pickHighlighted,
  }
  const pressKey = (event: TextInputKeyPressEvent) => {
    // Phones have no keys but those on the screen: there, Enter begins a line.
    if (Platform.OS !== 'web' || isComposing(event)) return
    const {key, shiftKey = false} = event.nativeEvent as {key: string; shiftKey?: boolean}
    const keys: Keys = suggestions.length > 0 ? panelKeys : shiftKey ? {} : {Enter: onSubmit}
    const act = Object.hasOwn(keys, key) ? keys[key] : undefined
    if (!act) return
    event.preventDefault()
    act()
  }

  return (
    <>
      {(suggestions.length > 0 || offersAnnouncement) && (
        <MentionPanel
          highlighted={matchXs ? -1 : highlighted}
          offersAnnouncement={offersAnnouncement}
          onPick={pick}
          suggestions={suggestions}
        />
      )}
      <View style={styles.field}>
        {attached}
        <TextInput
          accessibilityLabel={placeholder}
          autoCapitalize="sentences"
          maxLength={longestMessage}
          multiline
          numberOfLines={1}
          onBlur={() => {
            setIsFocused(false)
            onFocusChange(false)
          }}
          onChangeText={next => {
            endDoubleTap()
            changeText(next)
          }}
          onFocus={() => {
            setIsFocused(true)
            onFocusChange(true)
          }}
          onKeyPress={pressKey}
          onSelectionChange={({nativeEvent: {selection}}) => {
            if (selection.start === selection.end) setCaret(selection.start)
          }}
          onTouchStart={onTouch}
          placeholder={placeholder}
          placeholderTextColor={isDarkPalette ? NewPalette.grey[500] : '#646464'}
          ref={field}
          selectionColor="#999898"
          style={[styles.input, growingBrowserInput, Boolean(attached) && styles.joined]}
          testID={TestId.Chat_MessageInput}
          {...(Platform.OS === 'web'
            ? {value: text}
            : {children: convertTokensToTextElement(TokenizeMentions(text, mentions)[0])})}
        />
      </View>
    </>
  )
}

/** A browser's field can't draw a part of its text in bold. */
const convertTokensToTextElement = (tokens: readonly TextPart[]) =>
  tokens.map((token, index) =>
    token.userId ? <MentionText key={index} value={token.text} /> : token.text,
  )

/** Android leaves the field focused when its keyboard is put away. */
const useBlurWithKeyboard = (field: {readonly current: TextInputInstance | null}) => {
  useEffect(() => {
    if (Platform.OS !== 'android') return undefined
    const hiding = Keyboard.addListener('keyboardDidHide', () => field.current?.blur())
    return () => hiding.remove()
  }, [field])
}

const styles = StyleSheet.create({
  field: {flex: 1},
  input: {
    ...TextStyles.body1,
    borderColor: NewPalette.grey[200],
    borderRadius: StyleConstants.ROUNDNESS,
    borderWidth: 1,
    lineHeight: 22,
    maxHeight: 150,
    minHeight: 40,
    padding: 8,
  },
  joined: {borderTopLeftRadius: 0, borderTopRightRadius: 0, borderTopWidth: 0},
})
