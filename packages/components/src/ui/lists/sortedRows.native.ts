import type {FlashListProps} from '@shopify/flash-list'

/** On iOS and Android, the focus order follows the position on the screen. */
export const OrderedRow: FlashListProps<unknown>['CellRendererComponent'] = undefined
export const useSortedRows = (): void => undefined
