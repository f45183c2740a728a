import type {ReactNode} from 'react'
import {ErrorFallbackScreen} from './ErrorFallbackScreen'
import {RenderErrorBoundary} from './RenderErrorBoundary'
import {StoreErrorBoundary} from './StoreErrorBoundary'
import {UncaughtErrorBoundary} from './UncaughtErrorBoundary'

/** Every failure that would leave a broken screen ends on one screen with ways out. */
export function ErrorBoundaries({children}: {children: ReactNode}) {
  return (
    <StoreErrorBoundary fallback={ErrorFallbackScreen}>
      <RenderErrorBoundary fallback={ErrorFallbackScreen}>
        <UncaughtErrorBoundary fallback={ErrorFallbackScreen}>{children}</UncaughtErrorBoundary>
      </RenderErrorBoundary>
    </StoreErrorBoundary>
  )
}
