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
import {useTranslation} from '@/translations/useTranslation'
import {endDoubleTap} from '@/ui/buttons/usePress'
import {growingBrowserInput} from '@/ui/inputs/browserInput'
import {moveCaret} from '@/ui/inputs/moveCaret'
import {ZorviInputHelper} from '@/ui/inputs/ZorviInputHelper'
import {useContentDimensions} from '@/ui/layout/ContentDimensions'
import {NewPalette} from '@/ui/look/palette'
import {StyleConstants} from '@/ui/look/styleConstants'
import {TextStyles} from '@/ui/look/textStyles'
import {TestId} from '@/ui/testIds/TestId'
import {MentionText} from '../../bubbles/MentionText'
import type {TextPart} from '../../bubbles/splitMentions'
import {MentionPanel} from './MentionPanel'
import {getCurrentTriggerKeyword, TokenizeMentions} from './mentionRules'
import {useMentionSuggestions} from './useMentionSuggestions'

type InputProps = {
  /** Attachments, shown above the text within the same frame. */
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

/** The back end rejects longer messages. */
const maxMessageLength = 20_000

type KeyHandlers = Record<string, (() => void) | undefined>

/**
 * Browsers also report the keys of an input method editor (IME), which is used to type Japanese, for example.
 * The key code 229 means the same in browsers without `isComposing`.
 */
const isComposing = ({nativeEvent}: TextInputKeyPressEvent) => {
  const {isComposing: isComposingWord, keyCode} = nativeEvent as Partial<KeyboardEvent>
  return isComposingWord || keyCode === 229
}

/** The text input of a chat. Typing "@" suggests people, and picked names are returned as mentions. */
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
  const {t} = useTranslation()
  const field = useRef<TextInputInstance>(null)
  useImperativeHandle<TextInputInstance | null, TextInputInstance | null>(
    messageInputApiRef,
    () => field.current,
  )
  const {matchXs} = useContentDimensions()
  const [caret, setCaret] = useState(0)
  const [isFocused, setIsFocused] = useState(false)
  const [highlighted, setHighlighted] = useState(0)
  const [dismissedKeyword, setDismissedKeyword] = useState('')
  const currentKeyword = getCurrentTriggerKeyword(text, caret)
  const keyword = isFocused && currentKeyword !== dismissedKeyword ? currentKeyword : ''
  const {showsAnnounceCommand, suggestions} = useMentionSuggestions(keyword, mentions)
  useBlurWithKeyboard(field)

  const dismissPanel = () => {
    setDismissedKeyword(currentKeyword)
    setHighlighted(0)
  }
  const changeText = (next: string) => {
    const [, removedIds] = TokenizeMentions(next, mentions)
    const remaining = Object.entries(mentions).filter(([id]) => !removedIds.includes(id))
    setHighlighted(0)
    onChange(next, removedIds.length > 0 ? Object.fromEntries(remaining) : mentions)
  }
  const insertMention = (userId: string, fullName: string) => {
    const start = caret - currentKeyword.length
    const name = `@${fullName} `
    onChange(text.slice(0, start) + name + text.slice(caret), {...mentions, [userId]: {fullName}})
    setHighlighted(0)
    // Prevents new suggestions for a longer name that starts with this one.
    setDismissedKeyword(name)
    setCaret(start + name.length)
    // The input contains the new text only after the next render.
    setTimeout(() => {
      field.current?.focus()
      moveCaret(field.current, start + name.length)
    })
  }

  const moveHighlight = (by: number) => () =>
    setHighlighted((highlighted + by + suggestions.length) % suggestions.length)
  const pickHighlighted = () => {
    const person = suggestions[highlighted]
    if (person) insertMention(person.userId, person.fullName)
  }
  const panelKeys: KeyHandlers = {
    ArrowDown: moveHighlight(1),
    ArrowUp: moveHighlight(-1),
    Enter: pickHighlighted,
    Escape: dismissPanel,
    Tab: pickHighlighted,
  }
  const pressKey = (event: TextInputKeyPressEvent) => {
    // With an on-screen keyboard, Enter adds a line.
    if (Platform.OS !== 'web' || isComposing(event)) return
    const {key, shiftKey = false} = event.nativeEvent as {key: string; shiftKey?: boolean}
    const keys: KeyHandlers = suggestions.length > 0 ? panelKeys : shiftKey ? {} : {Enter: onSubmit}
    const handleKey = Object.hasOwn(keys, key) ? keys[key] : undefined
    if (!handleKey) return
    event.preventDefault()
    handleKey()
  }

  return (
    <>
      {(suggestions.length > 0 || showsAnnounceCommand) && (
        <MentionPanel
          highlighted={matchXs ? -1 : highlighted}
          showsAnnounceCommand={showsAnnounceCommand}
          onPick={insertMention}
          suggestions={suggestions}
        />
      )}
      <View style={styles.field}>
        {attached}
        <TextInput
          accessibilityLabel={placeholder}
          autoCapitalize="sentences"
          maxLength={maxMessageLength}
          multiline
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
          placeholderTextColor="#646464"
          ref={field}
          selectionColor="#999898"
          style={[styles.input, growingBrowserInput, Boolean(attached) && styles.joined]}
          testID={TestId.Chat_MessageInput}
          // In browsers, `rows` is the initial height. On iOS and Android, it would be the maximum.
          {...(Platform.OS === 'web'
            ? {rows: 1, value: text}
            : {children: convertTokensToTextElement(TokenizeMentions(text, mentions)[0])})}
        />
        <ZorviInputHelper
          // The system leaves out an emoji that doesn't fit as a whole.
          helperText={
            text.length >= maxMessageLength - 1
              ? t('shared:fieldFull', {limit: maxMessageLength})
              : undefined
          }
        />
      </View>
    </>
  )
}

/** Renders mentions in bold. Web inputs can't format parts of their text. */
const convertTokensToTextElement = (tokens: readonly TextPart[]) =>
  tokens.map((token, index) =>
    token.userId ? <MentionText key={index} value={token.text} /> : token.text,
  )

/** Android keeps the input focused after the keyboard is hidden. */
const useBlurWithKeyboard = (field: {readonly current: TextInputInstance | null}) => {
  useEffect(() => {
    if (Platform.OS !== 'android') return undefined
    const subscription = Keyboard.addListener('keyboardDidHide', () => field.current?.blur())
    return () => subscription.remove()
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
