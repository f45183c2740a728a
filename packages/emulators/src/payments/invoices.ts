import type {PaymentRecord} from '../../../components/src/model/payments/paymentRecords.ts'
import type {Database, Path} from '../database/Database.ts'
import {isValidKey} from '../database/values.ts'
import {localTime} from '../events/localTime.ts'
import {escapeHtml} from '../http.ts'
import type {Handler} from '../http.ts'
import {newId} from '../ids.ts'
import {zoneOfGroup} from '../records/groups.ts'
import {inDeviceLanguage, type BilingualText} from '../records/readerLanguage.ts'
import type {World} from '../World.ts'
import {formatMoney} from './priceTexts.ts'
import {sendProviderPage} from './provider/providerPage.ts'

/**
 * The payment that an invoice shows. Anybody with the invoice's URL can open it, and the URL can't be
 * guessed.
 */
type Invoice = {paymentId: string; userId: string}

const invoicePath = (id: string) => `paymentProvider/invoices/${id}`
const pagePath = '/payments/invoices/'

const readPayment = (database: Database, {paymentId, userId}: Invoice) =>
  database.read<PaymentRecord>(`stripe/userPayments/${userId}/${paymentId}`)

/** Creates an invoice for each new payment, and stores its URL in the records of the user and the group. */
export function createInvoices({database, storageOrigin}: World, paths: readonly Path[]) {
  const changes: Record<string, unknown> = {}
  for (const [area, list, userId = '', paymentId = ''] of paths) {
    if (area !== 'stripe' || list !== 'userPayments' || !paymentId) continue
    const payment = readPayment(database, {paymentId, userId})
    if (!payment || payment.invoiceUrl) continue
    const id = `in_${newId(24)}`
    const url = `${storageOrigin}${pagePath}${id}`
    changes[invoicePath(id)] = {paymentId, userId} satisfies Invoice
    changes[`stripe/userPayments/${userId}/${paymentId}/invoiceUrl`] = url
    changes[`stripe/communityPayments/${payment.communityId}/${paymentId}/invoiceUrl`] = url
  }
  if (Object.keys(changes).length > 0) database.write(changes)
}

const describe = ({eventName, type}: PaymentRecord): BilingualText | string =>
  eventName ||
  (type === 'groupMembership' ? ['Membership', 'メンバーシップ'] : ['Payment', 'お支払い'])

export const createInvoiceHandler =
  ({database}: World): Handler =>
  exchange => {
    if (!exchange.path.startsWith(pagePath)) return false
    const id = exchange.path.slice(pagePath.length)
    const invoice = isValidKey(id) ? database.read<Invoice>(invoicePath(id)) : null
    const payment = invoice && readPayment(database, invoice)
    if (!invoice || !payment) return false
    const translate = (text: BilingualText | string) =>
      typeof text === 'string' ? text : inDeviceLanguage(exchange, text)
    const title = translate(
      (payment.amountInCents ?? 0) < 0 ? ['Refund', '返金'] : ['Invoice', 'お支払い明細'],
    )
    const language = translate(['en-US', 'ja-JP'])
    const zone = zoneOfGroup(database, payment.communityId ?? '')
    const day = localTime(payment.timestampPayment ?? 0, zone)
      .toPlainDate()
      .toLocaleString(language, {dateStyle: 'long'})
    const lines = [
      payment.communityName ?? '',
      translate(describe(payment)),
      day,
      `${translate(['No. ', '番号：'])}${invoice.paymentId}`,
    ]
    const total = formatMoney(payment.amountInCents, payment.currency, language)
    return sendProviderPage(
      exchange,
      title,
      `<h1>${title}</h1>${lines.map(line => `<p>${escapeHtml(line)}</p>`).join('')}<p><b>${total}</b></p>`,
    )
  }
