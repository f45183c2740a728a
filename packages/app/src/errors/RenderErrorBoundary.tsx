import {Component, type ComponentType, type ReactNode} from 'react'

type RenderErrorBoundaryProps = {children: ReactNode; fallback: ComponentType<{error?: unknown}>}
type RenderErrorBoundaryState = {failure?: {error: unknown}}

/** React only supports error boundaries as class components. */
export class RenderErrorBoundary extends Component<
  RenderErrorBoundaryProps,
  RenderErrorBoundaryState
> {
  override state: RenderErrorBoundaryState = {}

  static getDerivedStateFromError(error: unknown): RenderErrorBoundaryState {
    return {failure: {error}}
  }

  override render() {
    const {children, fallback: Fallback} = this.props
    const {failure} = this.state
    return failure ? <Fallback error={failure.error} /> : children
  }
}
