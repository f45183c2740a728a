import {Component, type ReactNode, useMemo} from 'react'
import {StyleSheet, View} from 'react-native'
import {AppLoggingService} from '@/model/analytics/AppLoggingService'

type RowErrorBoundaryProps = {renderRow: () => ReactNode; row: unknown}
type RowErrorBoundaryState = {isBroken: boolean; row: unknown}

function Row({render}: {render: () => ReactNode}) {
  return render()
}

/** Error boundary for a list row: a row that fails to render leaves a gap, and the rest of the list works. */
class RowErrorBoundary extends Component<RowErrorBoundaryProps, RowErrorBoundaryState> {
  override state: RowErrorBoundaryState = {isBroken: false, row: this.props.row}

  static getDerivedStateFromError = () => ({isBroken: true})

  /** Retries when the row's record changes. */
  static getDerivedStateFromProps = ({row}: RowErrorBoundaryProps, state: RowErrorBoundaryState) =>
    row === state.row ? null : {isBroken: false, row}

  override componentDidCatch(error: unknown) {
    AppLoggingService.logError(error, 'A list row failed to render')
  }

  override render() {
    return this.state.isBroken ? <View style={styles.gap} /> : <Row render={this.props.renderRow} />
  }
}

/** Adds an error boundary to each row. */
export const useRowErrorBoundaries = <Info extends {item: unknown}>(
  renderItem: ((info: Info) => ReactNode) | null | undefined,
) =>
  useMemo(
    () =>
      renderItem
        ? (info: Info) => <RowErrorBoundary renderRow={() => renderItem(info)} row={info.item} />
        : undefined,
    [renderItem],
  )

const styles = StyleSheet.create({gap: {height: 48}})
