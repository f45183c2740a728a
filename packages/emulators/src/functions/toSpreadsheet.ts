import {stringify} from 'csv-stringify/sync'

/**
 * A table as spreadsheets open it: they read Japanese names after the mark alone, and a name like
 * "=HYPERLINK(…)" stays a name.
 */
export const toSpreadsheet = (rows: unknown[][]) =>
  stringify(rows, {bom: true, escape_formulas: true})
