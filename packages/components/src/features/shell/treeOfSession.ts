import type {AuthState} from '@/model/auth/authSlice'

type SessionTree = {isShown: boolean; key: number; userId: string}

export const noTree: SessionTree = {isShown: false, key: 0, userId: ''}

/**
 * Whether there are screens, and whether they are the same as before. What somebody was doing when
 * signing in goes on; nothing of one person's screens is left for the next.
 */
export const nextTree = (tree: SessionTree, authState: AuthState, userId: string): SessionTree => {
  const isStable = authState === 'SIGNED_IN' || authState === 'SIGNED_OUT'
  const isShown = isStable || (authState === 'SIGNING_IN' && tree.isShown)
  const isNewPerson = tree.userId !== '' && tree.userId !== userId
  const isNewTree = isShown && (!tree.isShown || isNewPerson)
  if (!isNewTree && isShown === tree.isShown && userId === tree.userId) return tree
  return {isShown, key: isNewTree ? tree.key + 1 : tree.key, userId}
}
