import {stringify} from 'csv-stringify/sync'

/**
 * Formats rows as CSV. Excel needs the byte order mark for Japanese text. Values that start like a
 * formula are escaped.
 */
export const toSpreadsheet = (rows: unknown[][]) =>
  stringify(rows, {bom: true, escape_formulas: true})
