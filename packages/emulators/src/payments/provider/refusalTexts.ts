/*
 * Chooses the English and Japanese message for a refused card or failed authentication. The
 * decline code is looked up first, or the general code if there is none, and codes without a text
 * get the general decline message.
 */
import type {BilingualText} from '../../records/readerLanguage.ts'
import type {Intent} from './provider.ts'

type Refusal = Pick<NonNullable<Intent['error']>, 'code' | 'declineCode'>

const declined: BilingualText = ['Your card was declined.', 'カードが利用できませんでした。']

/**
 * Keys are decline codes as well as general codes. `card_declined` with `insufficient_funds` finds
 * the text about funds, while `lost_card` has no entry and falls back to `declined`.
 */
const texts: Readonly<Record<string, BilingualText>> = {
  authentication_required: [
    'Your card was declined. This transaction requires authentication.',
    'カードが利用できませんでした。このお支払いには本人認証が必要です。',
  ],
  incorrect_number: [
    'Only test cards work here, such as 4242 4242 4242 4242.',
    'ここで使えるのは、4242 4242 4242 4242などのテスト用カードだけです。',
  ],
  insufficient_funds: ['Your card has insufficient funds.', 'カードの残高が不足しています。'],
  invalid_cvc: [
    'Your card’s security code is invalid.',
    'カードのセキュリティコードが正しくありません。',
  ],
  invalid_expiry_month: [
    'Your card’s expiration date is invalid.',
    'カードの有効期限が正しくありません。',
  ],
  parameter_missing: ['A card is missing.', 'カードが選ばれていません。'],
  payment_intent_authentication_failure: [
    'Your bank could not confirm that it is you. Please try another card.',
    'ご本人のお支払いであることを確認できませんでした。別のカードをお試しください。',
  ],
  resource_missing: ['There is no such card.', 'カードが見つかりません。'],
}

/** The message to the user about a declined card. */
export const describeRefusal = ({code, declineCode = code}: Refusal) =>
  texts[declineCode] ?? declined
