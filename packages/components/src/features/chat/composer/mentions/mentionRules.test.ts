import {FilterMemberByName} from '@/model/members/FilterMemberByName'
import {getCurrentTriggerKeyword, TokenizeMentions} from './mentionRules'

test.each([
  ['@', 1, '@'],
  ['hi @an', 6, '@an'],
  ['@John Sm', 8, '@John Sm'],
  ['hi @jo, bye', 6, '@jo'],
  ['中@jo', 4, '@jo'],
  ['はい@佐藤 亜', 7, '@佐藤 亜'],
  ['＠サト', 3, '＠サト'],
  ['@山﨑', 3, '@山﨑'],
  ['@김서', 3, '@김서'],
  ['@Zoë', 4, ''],
  ['hi @jo, bye', 11, ''],
  ['mail@jo', 7, ''],
  ['_@jo', 4, ''],
  ['@jo1', 4, ''],
])('%j with the caret at %i searches for %j', (text, caret, keyword) => {
  expect(getCurrentTriggerKeyword(text, caret)).toBe(keyword)
})

test('finds members by the start of any of their names or of the full name', () => {
  const finds = (query: string) => FilterMemberByName('José María Ortiz', query)
  expect(['', ' ', 'ort', 'jose', 'josé ma', 'jose maria '].filter(finds)).toHaveLength(6)
  expect(['rtiz', 'maria jose', 'ortiz x'].filter(finds)).toEqual([])
})

test('reports a mention as removed when its full name is gone, unless another user has the same name', () => {
  const mentions = {
    ann: {fullName: 'Ann'},
    lee: {fullName: 'Ann Lee'},
    otherLee: {fullName: 'Ann Lee'},
  }
  const [tokens, removedIds] = TokenizeMentions('Hello @Ann Lee!', mentions)
  expect(tokens).toEqual([{text: 'Hello '}, {text: '@Ann Lee', userId: 'lee'}, {text: '!'}])
  expect(removedIds).toEqual(['ann'])
})
