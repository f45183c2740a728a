import {stringify} from 'csv-stringify/sync'
import {
  callingCode,
  normalizePhoneNumber,
} from '../../../components/src/model/auth/phoneVerification/number/normalizePhoneNumber.ts'

const phoneNumber = /^(?:\+[\d ()-]{7,}|0\d{8,})$/

/** Without the space, spreadsheets read a phone number as a number and remove its plus sign or first zero. */
const formatPhoneNumber = (text: string) =>
  normalizePhoneNumber(text)
    .replace(callingCode, '$& ')
    .replace(/^0\d\d/, '$& ')

/**
 * Formats rows as CSV. Excel needs the byte order mark for Japanese text. Values that start like a
 * formula are escaped, except for phone numbers.
 */
export const toSpreadsheet = (rows: unknown[][]) =>
  stringify(rows, {
    bom: true,
    cast: {
      string: text => {
        if (phoneNumber.test(text)) return {escape_formulas: false, value: formatPhoneNumber(text)}
        // Many people answer questions with a single hyphen.
        return text === '-' ? {escape_formulas: false, value: text} : text
      },
    },
    escape_formulas: true,
  })
