import type {FlashListProps} from '@shopify/flash-list'

/** A phone's keyboard goes by where the rows are seen. */
export const OrderedRow: FlashListProps<unknown>['CellRendererComponent'] = undefined
export const useRowsInOrder = (): void => undefined
