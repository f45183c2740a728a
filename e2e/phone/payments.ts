/**
 * Fake of Stripe's native module. `wallet` controls what the user does: the card number, the bank's
 * confirmation, and closing the payment sheet.
 */
import type {Platform} from './declarations/libraries.ts'
import type {Answers} from './turboModules.ts'

export type Wallet = {
  /** Whether the user confirms the payment with their bank. */
  agrees: boolean
  /** Whether the user closes the sheet without choosing a card. */
  closes: boolean
  /** Whether a saved card is preselected in the sheet, and stays selected when it is closed. */
  hasSavedCard: boolean
  number: string
}

const card = {'card[cvc]': '123', 'card[exp_month]': '12', 'card[exp_year]': '2040', type: 'card'}

type Choice = {paymentMethodData?: {paymentMethodId?: string}}
type Sheet = {
  customFlow?: boolean
  paymentIntentClientSecret?: string
  setupIntentClientSecret?: string
}

const canceled = (message: string) => ({
  error: {code: 'Canceled', localizedMessage: message, message},
})

export const fakePayments = (
  emit: (event: string, body: unknown) => void,
  port: number,
  wallet: Wallet,
  platform: Platform,
): Answers => {
  const origin = `http://localhost:${port}`
  const ask = async (path: string, fields?: Record<string, string>) => {
    const body = fields && new URLSearchParams(fields)
    const response = await fetch(`${origin}/${path}`, {body, method: body ? 'POST' : 'GET'})
    return response.json()
  }
  const typeCard = () => ask('v1/payment_methods', {...card, 'card[number]': wallet.number})
  const fail = (error: any) => ({
    error: {
      code: 'Failed',
      declineCode: error.decline_code ?? null,
      localizedMessage: error.message,
      message: error.message,
      stripeErrorCode: error.code ?? null,
      type: error.type ?? null,
    },
  })
  const pathOf = (secret: string) => {
    const [id = ''] = secret.split('_secret_')
    return `v1/${id.startsWith('seti_') ? 'setup_intents' : 'payment_intents'}/${id}`
  }
  const read = (secret: string) => ask(`${pathOf(secret)}?client_secret=${secret}`)

  /** Like Stripe's SDK: opens the bank's page if needed, then returns the result of the intent. */
  const finish = async (intent: any): Promise<object> => {
    if (intent.error) return fail(intent.error)
    const page = intent.next_action?.redirect_to_url?.url
    if (intent.status === 'requires_action' && page) {
      const body = new URLSearchParams({answer: wallet.agrees ? 'yes' : 'no'})
      await fetch(page, {body, method: 'POST'})
      const after = await read(intent.client_secret)
      const error = after.last_payment_error ?? after.last_setup_error
      if (!error) return finish({...after, next_action: null})
      // On iOS, this error has only a message.
      return fail(platform === 'ios' ? {message: error.message} : error)
    }
    if (['processing', 'requires_capture', 'succeeded'].includes(intent.status)) {
      return {paymentIntent: {id: intent.id}, setupIntent: {id: intent.id}}
    }
    return fail({message: 'not completed'})
  }

  /** On iOS, without a return link, the user has to close the bank's page, as if they canceled. */
  const handleNextAction = async (secret: string, returnUrl: string | null) =>
    returnUrl === null && platform === 'ios'
      ? canceled('The payment has been canceled')
      : finish(await read(secret))

  const readResult = async (secret: string) => {
    const {last_payment_error: paymentError, last_setup_error: setupError} = await read(secret)
    const [lastPaymentError, lastSetupError] = [paymentError, setupError].map(error =>
      error ? {...error, declineCode: error.decline_code ?? null} : null,
    )
    return {paymentIntent: {lastPaymentError}, setupIntent: {lastSetupError}}
  }

  const confirm = async (secret: string, choice?: Choice) => {
    let id = choice?.paymentMethodData?.paymentMethodId
    if (!id) {
      const typed = await typeCard()
      if (typed.error) return fail(typed.error)
      id = String(typed.id)
    }
    const fields = {client_secret: secret, payment_method: id}
    return finish(await ask(`${pathOf(secret)}/confirm`, fields))
  }

  /** On iOS, a sheet with `customFlow` is discarded once its choice is confirmed. */
  let sheet: Sheet | undefined
  /** Whether a card was chosen in a sheet with `customFlow`, which remembers it. */
  let chosen = false
  let settle = (_: {error?: unknown}): void => undefined

  return {
    StripeSdk: {
      confirmPayment: confirm,
      confirmPaymentSheetPayment: async () => {
        const typed = await typeCard()
        if (typed.error) return fail(typed.error)
        const {card: details, id} = typed
        const Card = {...details, expMonth: details.exp_month, expYear: details.exp_year}
        const settled = new Promise<{error?: unknown}>(resolve => {
          settle = resolve
        })
        emit('onConfirmHandlerCallback', {paymentMethod: {Card, id, paymentMethodType: 'Card'}})
        const {error} = await settled
        if (error) return {error}
        sheet = undefined
        return {}
      },
      confirmSetupIntent: confirm,
      handleNextAction,
      handleNextActionForSetup: handleNextAction,
      initPaymentSheet: async (options: Sheet) => {
        sheet = options
        chosen = wallet.hasSavedCard
        return {}
      },
      intentCreationCallback: async (result: {error?: unknown}) => settle(result),
      presentPaymentSheet: async () => {
        if (!sheet) return fail({message: 'No payment sheet has been initialized yet.'})
        const secret = sheet.paymentIntentClientSecret ?? sheet.setupIntentClientSecret
        if (wallet.closes) {
          return sheet.customFlow && chosen
            ? {didCancel: true, paymentOption: {image: '', label: 'a card'}}
            : canceled('The payment has been canceled')
        }
        if (!sheet.customFlow && secret) {
          const answer: any = await confirm(secret)
          return answer.error ? answer : {}
        }
        chosen = true
        return {didCancel: false, paymentOption: {image: '', label: wallet.number.slice(-4)}}
      },
      retrievePaymentIntent: readResult,
      retrieveSetupIntent: readResult,
    },
  }
}
