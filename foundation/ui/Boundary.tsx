import { Component, type ErrorInfo, type PropsWithChildren, type ReactNode } from 'react';

interface BoundaryProps extends PropsWithChildren {
  /** Shown in place of children that failed to render. */
  instead: (error: Error, again: () => void) => ReactNode;
}

interface State {
  error: Error | null;
}

/** An error boundary: a crash inside leaves everything outside as it is. */
export class Boundary extends Component<BoundaryProps, State> {
  override state: State = { error: null };

  static getDerivedStateFromError(error: unknown): State {
    return { error: error instanceof Error ? error : new Error(String(error)) };
  }

  override componentDidCatch({ message, stack }: Error, { componentStack }: ErrorInfo) {
    console.error('ErrorBoundary caught:', message, stack, componentStack);
  }

  override render() {
    const { error } = this.state;
    if (!error) return this.props.children;
    return this.props.instead(error, () => this.setState({ error: null }));
  }
}
