import {Component, type ReactNode, useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'

type RowGuardProps = {draw: () => ReactNode; row: unknown}
type RowGuardState = {isBroken: boolean; row: unknown}

function Row({draw}: Pick<RowGuardProps, 'draw'>) {
  return draw()
}

/** Error boundary for a list row: a row that fails to render leaves a gap, and the rest of the list works. */
class RowGuard extends Component<RowGuardProps, RowGuardState> {
  override state: RowGuardState = {isBroken: false, row: this.props.row}

  static getDerivedStateFromError = () => ({isBroken: true})

  /** Retries when the row's record changes. */
  static getDerivedStateFromProps = ({row}: RowGuardProps, state: RowGuardState) =>
    row === state.row ? null : {isBroken: false, row}

  override componentDidCatch(error: unknown) {
    AppLoggingService.logError(error, 'a row could not be drawn')
  }

  override render() {
    return this.state.isBroken ? <View style={styles.gap} /> : <Row draw={this.props.draw} />
  }
}

/** Adds an error boundary to each row. */
export const useGuardedRows = <Info extends {item: unknown}>(
  renderItem: ((info: Info) => ReactNode) | null | undefined,
) =>
  useMemo(
    () =>
      renderItem
        ? (info: Info) => <RowGuard draw={() => renderItem(info)} row={info.item} />
        : undefined,
    [renderItem],
  )

const styles = StyleSheet.create({gap: {height: 48}})
