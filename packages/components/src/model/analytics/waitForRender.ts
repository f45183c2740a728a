/**
 * Waits until the screen has reacted to the user's press. Analytics are less urgent than rendering.
 */
export const waitForRender = () => new Promise<void>(resolve => setTimeout(resolve, 100))
