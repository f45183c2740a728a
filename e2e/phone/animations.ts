/** React Native's own animations: whatever moves has arrived at once, what turns forever never does. */
import type {Answers} from './turboModules.ts'

type Animation = {iterations?: number; toValue?: number; type: string}

const finish = ({iterations = 1, toValue}: Animation, end: (result: object) => void) => {
  if (iterations > 0) setTimeout(() => end({finished: true, value: toValue}))
}

export const playAnimations = (
  emit: (event: string, body: unknown) => void,
  enter: (value: unknown) => any,
): Answers => {
  const module = {
    /** Android gets all in one list: a number for each operation, and then what it needs. */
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
    ) => finish(animation, result => end(enter(result))),
  }
  return {NativeAnimatedModule: module, NativeAnimatedTurboModule: module}
}
