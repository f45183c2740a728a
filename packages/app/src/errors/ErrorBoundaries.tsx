import type {ReactNode} from 'react'
import {ErrorFallbackScreen} from './ErrorFallbackScreen'
import {RenderErrorBoundary} from './RenderErrorBoundary'
import {StoreErrorBoundary} from './StoreErrorBoundary'
import {UncaughtErrorBoundary} from './UncaughtErrorBoundary'

/** By its own function, so that its code runs only after a failure. */
const Fallback = ({error}: {error?: unknown}) => <ErrorFallbackScreen error={error} />

/** Every failure that would leave a broken screen ends on one screen with ways out. */
export function ErrorBoundaries({children}: {children: ReactNode}) {
  return (
    <StoreErrorBoundary fallback={Fallback}>
      <RenderErrorBoundary fallback={Fallback}>
        <UncaughtErrorBoundary fallback={Fallback}>{children}</UncaughtErrorBoundary>
      </RenderErrorBoundary>
    </StoreErrorBoundary>
  )
}
