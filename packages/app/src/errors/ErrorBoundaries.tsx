import type {ReactNode} from 'react'
import {ErrorFallbackScreen} from './ErrorFallbackScreen'
import {RenderErrorBoundary} from './RenderErrorBoundary'
import {StoreErrorBoundary} from './StoreErrorBoundary'
import {UncaughtErrorBoundary} from './UncaughtErrorBoundary'

/** A function component, so that the screen's module is only loaded after an error. */
const Fallback = ({error}: {error?: unknown}) => <ErrorFallbackScreen error={error} />

/** Shows the same fallback screen for store, render and uncaught errors. */
export function ErrorBoundaries({children}: {children: ReactNode}) {
  return (
    <StoreErrorBoundary fallback={Fallback}>
      <RenderErrorBoundary fallback={Fallback}>
        <UncaughtErrorBoundary fallback={Fallback}>{children}</UncaughtErrorBoundary>
      </RenderErrorBoundary>
    </StoreErrorBoundary>
  )
}
