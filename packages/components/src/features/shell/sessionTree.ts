import type {AuthState} from '@/model/auth/authSlice'

type SessionTree = {isShown: boolean; key: number; userId: string}

export const noTree: SessionTree = {isShown: false, key: 0, userId: ''}

/**
 * Decides whether to show screens, and when to create a new navigation tree. Signing in keeps the
 * tree, so that users continue where they were. Another user gets a new tree, without any screens
 * of the previous one.
 */
export const nextTree = (tree: SessionTree, authState: AuthState, userId: string): SessionTree => {
  const isStable = authState === 'SIGNED_IN' || authState === 'SIGNED_OUT'
  const isShown = isStable || (authState === 'SIGNING_IN' && tree.isShown)
  const isOtherUser = tree.userId !== '' && tree.userId !== userId
  const isNewTree = isShown && (!tree.isShown || isOtherUser)
  if (!isNewTree && isShown === tree.isShown && userId === tree.userId) return tree
  return {isShown, key: isNewTree ? tree.key + 1 : tree.key, userId}
}
