/** Fake of React Native's native animations: they finish immediately, except endless ones, which never do. */
import type {Answers} from './turboModules.ts'

type Animation = {iterations?: number; toValue?: number; type: string}

const finish = ({iterations = 1, toValue}: Animation, end: (result: object) => void) => {
  if (iterations > 0) setTimeout(() => end({finished: true, value: toValue}))
}

export const fakeAnimations = (
  emit: (event: string, body: unknown) => void,
  toRealm: (value: unknown) => any,
): Answers => {
  const module = {
    /** Android sends all operations in one array: a number for each operation, followed by its arguments. */
    queueAndExecuteBatchedOperations: (list: any[]) => {
      for (const [index, item] of list.entries()) {
        if (!/^(decay|frames|spring)$/.test(item?.type)) continue
        const animationId = list[index - 2]
        finish(item, result =>
          emit('onNativeAnimatedModuleAnimationFinished', {animationId, ...result}),
        )
      }
    },
    startAnimatingNode: (
      _animation: number,
      _node: number,
      animation: Animation,
      end: (result: object) => void,
    ) => finish(animation, result => end(toRealm(result))),
  }
  return {NativeAnimatedModule: module, NativeAnimatedTurboModule: module}
}
