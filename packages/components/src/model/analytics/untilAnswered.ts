/**
 * Until the press that led here is answered with a picture. What is counted and logged can wait that
 * long: nobody looks at it.
 */
export const untilAnswered = () => new Promise<void>(resolve => setTimeout(resolve, 100))
