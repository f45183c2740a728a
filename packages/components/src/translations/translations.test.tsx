import {render, screen} from '@testing-library/react-native'
import {Text} from 'react-native'
import {resources} from './resources'
import {startTranslations} from './startTranslations'
import type {TextKey} from './textKeys'
import {t} from './translate'
import {TranslatedMarkup} from './TranslatedMarkup'
import {TranslationEngine} from './TranslationEngine'
import {useTranslation} from './useTranslation'

const startWith = (languages: string[]) => {
  jest.spyOn(navigator, 'languages', 'get').mockReturnValue(languages)
  startTranslations()
}

afterEach(() => jest.restoreAllMocks())

it.each([
  [['en-US', 'ja-JP'], 'en-US', ['en-US', 'en']],
  [['ja-JP', 'en-US'], 'ja-JP', ['ja-JP', 'ja', 'en']],
  [['fr-FR'], 'fr-FR', ['fr-FR', 'fr', 'en']],
  [[], 'en-US', ['en-US', 'en']],
  [['ja-JP@posix'], 'ja-JP', ['ja-JP', 'ja', 'en']],
  [['C'], 'en-US', ['en-US', 'en']],
])('uses for the device languages %j the language %s', (preferred, language, chain) => {
  startWith(preferred)
  expect(TranslationEngine.language).toBe(language)
  expect(TranslationEngine.languages).toEqual(chain)
})

it.each<[string, TextKey, number, string]>([
  ['en-US', 'shared:memberCount', 1, '1 member'],
  ['en-US', 'shared:memberCount', 0, '0 members'],
  ['en-US', 'invites:invitesSent', 1, '1 invite sent'],
  ['en-US', 'invites:invitesSent', 3, '3 invites sent'],
  ['fr-FR', 'shared:memberCount', 0, '0 members'],
  ['ja-JP', 'eventAttendances:attendeeCount', 1, '1人の登録者'],
  ['ja-JP', 'polls:votes', 1, '1票'],
])('in %s, translates %s with count %i as "%s"', (language, key, count, text) => {
  startWith([language])
  expect(t(key, {count})).toBe(text)
})

it('inserts values unchanged, even if they contain markup or placeholders', () => {
  startWith(['en-US'])
  const name = `Tom & "Jo" <b> {{name}} $t(shared:save)`
  expect(t('newMemberOnboardings:welcomeToGroup', {name})).toBe(`Welcome to ${name}`)
})

it('marks a Hebrew name, so that a sentence that starts with it keeps its order', () => {
  startWith(['en-US'])
  expect(t('topics:joinedUser', {targetUser: 'דוד'})).toBe('\u200e\u2068דוד\u2069 joined')
})

it('shows the key if it has no text', () => {
  startWith(['ja-JP'])
  expect(t('shared:update')).toBe('update')
})

it('loads the Japanese texts only on Japanese devices', () => {
  const readJapanese = jest.spyOn(resources, 'ja', 'get')
  startWith(['en-US'])
  expect(t('shared:save')).toBe('Save')
  expect(readJapanese).not.toHaveBeenCalled()
  startWith(['ja-JP'])
  expect(t('shared:save')).toBe('保存')
})

it('renders nested tags with their elements, and tags in values as text', async () => {
  startWith(['en-US'])
  await render(
    <TranslatedMarkup
      components={{cta: <Text testID="cta" />, text: <Text testID="text" />}}
      i18nKey="phoneVerification:codeNumberInputError"
      values={{error: 'A <3 B & <cta>C</cta>'}}
    />,
  )
  expect(screen.getByTestId('text')).toHaveTextContent('A <3 B & <cta>C</cta> Resend Code')
  expect(screen.getByTestId('cta')).toHaveTextContent('Resend Code')
})

it('keeps the content of an element whose tag is empty', async () => {
  startWith(['en-US'])
  await render(
    <Text testID="line">
      <TranslatedMarkup
        components={{list: <Text>Ann, Ben</Text>}}
        i18nKey="topics:checkInMilestoneUnlocked"
        values={{checkInCount: '10th'}}
      />
    </Text>,
  )
  expect(screen.getByTestId('line')).toHaveTextContent(
    'Ann, Ben achieved their 10th event milestone',
  )
})

it('finds keys without a namespace in the one that the component passes', async () => {
  startWith(['en-US'])
  function CodeLabel() {
    const {t: translate} = useTranslation('phoneVerification')
    return <Text>{translate('codeNumberInputLabelWithPhoneNumber', {phoneNumber: '123'})}</Text>
  }
  await render(<CodeLabel />)
  expect(screen.getByText('Enter the 6 digit code sent to 123')).toBeTruthy()
})
