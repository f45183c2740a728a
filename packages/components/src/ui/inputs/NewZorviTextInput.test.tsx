import {useState} from 'react'
import {fireEvent, render, screen, waitFor} from '@testing-library/react-native'
import {StyleSheet} from 'react-native'
import {isTyping} from './isTyping'
import {NewZorviTextInput} from './NewZorviTextInput'

jest.mock('./isTyping', () => ({isTyping: jest.fn(() => false)}))

it('grows up to its maximum height, then offers to expand', async () => {
  await render(<NewZorviTextInput maxHeight={80} multiline testID="field" value="long" />)
  const rowHeight = () => {
    const row = screen.getByTestId('field').parent
    return StyleSheet.flatten(row?.props.style).maxHeight
  }
  expect(screen.queryByLabelText('Read more')).toBeNull()
  await fireEvent(screen.getByTestId('field'), 'contentSizeChange', {
    nativeEvent: {contentSize: {height: 150, width: 200}},
  })
  expect(rowHeight()).toBe(112)
  await fireEvent.press(screen.getByLabelText('Read more'))
  expect(rowHeight()).toBeUndefined()
  await fireEvent.press(screen.getByLabelText('Read less'))
  expect(rowHeight()).toBe(112)
})

it('shows the remaining characters, even when negative', async () => {
  const view = await render(<NewZorviTextInput characterCount={10} />)
  expect(screen.getByText('10')).toBeOnTheScreen()
  await view.rerender(<NewZorviTextInput characterCount={10} value="twelve chars" />)
  expect(screen.getByText('-2')).toBeOnTheScreen()
})

it.each([
  ['cut off at the limit', 'a'.repeat(40), 40, true],
  ['cut off before an emoji', 'a'.repeat(39), 40, true],
  ['within the limit', 'a'.repeat(38), 40, false],
  ['that is a code', 'AB', 2, false],
])('tells whether a text may be incomplete: one %s', async (_, value, maxLength, isFull) => {
  await render(<NewZorviTextInput maxLength={maxLength} value={value} />)
  expect(screen.queryByText(/^Only 40 characters fit here/) !== null).toBe(isFull)
})

it.each([
  [undefined, 'Choose a date'],
  ['', ''],
  ['May 3', 'May 3'],
])('shows value %p as %p when presentationOnly', async (value, expected) => {
  const onPress = jest.fn()
  await render(
    <NewZorviTextInput
      onPress={onPress}
      placeholder="Choose a date"
      presentationOnly
      testID="field"
      value={value}
    />,
  )
  expect(screen.getByTestId('field')).toHaveTextContent(expected)
  await fireEvent.press(screen.getByTestId('field'))
  expect(onPress).toHaveBeenCalledTimes(1)
})

it('keeps all addresses in a field for several', async () => {
  const change = jest.fn()
  await render(
    <NewZorviTextInput
      keyboardType="email-address"
      multiline
      onChangeText={change}
      testID="field"
      value=""
    />,
  )
  const text = 'ada@example.com, Ben <ben@example.com>'
  await fireEvent.changeText(screen.getByTestId('field'), text)
  expect(change).toHaveBeenCalledWith(text)
})

it.each([
  [
    'an e-mail address',
    {keyboardType: 'email-address'},
    'ｔａｒｏ＠example.com ',
    'taro@example.com',
  ],
  [
    'an address copied with its name',
    {keyboardType: 'email-address'},
    'Ada O’Neil <mailto:ada.o’neil@example.com>',
    "ada.o'neil@example.com",
  ],
  ['a whole number', {inputMode: 'numeric'}, '7.5', '7'],
  ['an English thousand', {inputMode: 'numeric'}, '1,000', '1000'],
  ['a German thousand', {inputMode: 'numeric'}, '1.000', '1000'],
  ['a French thousand', {inputMode: 'numeric'}, '1 000', '1000'],
  ['a full-width thousand', {inputMode: 'numeric'}, '１０００', '1000'],
  ['a million that is being typed', {inputMode: 'numeric'}, '1,000,', '1000'],
  ['an amount of money', {inputMode: 'decimal'}, '9,990', '9,990'],
] as const)('shows %s unchanged while the user types', async (_, props, typed, value) => {
  function Field() {
    const [text, setText] = useState('')
    const isWhole = 'inputMode' in props && props.inputMode === 'numeric'
    const read = (changed: string) =>
      setText(isWhole ? String(Number.parseInt(changed, 10)) : changed)
    return <NewZorviTextInput {...props} onChangeText={read} testID="field" value={text} />
  }
  await render(<Field />)
  const field = screen.getByTestId('field')
  await fireEvent.changeText(field, typed)
  expect(field.props.value).toBe(typed)
  await fireEvent(field, 'blur')
  expect(field.props.value).toBe(value)
})

it('on iOS, the return key submits the corrected text', async () => {
  const submitted: string[] = []
  function Field() {
    const [text, setText] = useState('')
    return (
      <NewZorviTextInput
        onChangeText={setText}
        onSubmitEditing={() => submitted.push(text)}
        testID="field"
        value={text}
      />
    )
  }
  jest.mocked(isTyping).mockReturnValue(true)
  await render(<Field />)
  await fireEvent.changeText(screen.getByTestId('field'), 'teh')
  await fireEvent(screen.getByTestId('field'), 'submitEditing', {nativeEvent: {text: 'teh'}})
  await fireEvent.changeText(screen.getByTestId('field'), 'the')
  await waitFor(() => expect(submitted).toEqual(['the']))
})
